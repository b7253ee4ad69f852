import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { connect } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { exchange } from './network.ts'

// Until it is told to go on, this server takes no connection; with two waiting, the system lets a third knock again.
const SLOW_SERVER = `
  const server = http.createServer((request, response) => response.end())
  server.listen({ host: '127.0.0.1', port: 0, backlog: 1 }, () => {
    fs.writeSync(1, String(server.address().port))
    fs.readSync(0, Buffer.alloc(1))
  })`

test.runIf(process.platform === 'linux')('a host that takes a second to pick up is waited for', async () => {
  const server = spawn(process.execPath, ['-e', SLOW_SERVER])
  onTestFinished(() => void server.kill())
  const port = Number((await once(server.stdout, 'data'))[0])
  const waiting = [0, 1].map(() => connect(port, '127.0.0.1').on('error', () => {}))
  await Promise.all(waiting.map((line) => once(line, 'connect')))
  // This name has a second address, at which nobody answers: like a provider's IPv6 on a line that has none.
  const answer = exchange(`http://localhost:${port}`, { signal: new AbortController().signal })
  setImmediate(() => server.stdin.write('go'))
  expect((await answer).status).toBe(200)
})
