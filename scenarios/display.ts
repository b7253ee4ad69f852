import { spawn } from 'node:child_process'
import type { Socket } from 'node:net'

let display: Promise<string> | undefined

/** A screen of this test file's own, with a window manager. */
export function ownDisplay(): Promise<string> {
  return (display ??= startDisplay())
}

// The server picks a free number itself and writes it to descriptor 3. The shell ends it as soon as its own input ends,
// which happens however the test's process does.
const SERVER = `Xvfb -displayfd 3 -screen 0 1600x1000x24 -nolisten tcp &
cat > /dev/null
kill $!`

async function startDisplay(): Promise<string> {
  const server = spawn('sh', ['-c', SERVER], { stdio: ['pipe', 'ignore', 'ignore', 'pipe'] })
  const answer = server.stdio[3] as Socket
  const number = await new Promise<string>((resolve, reject) => {
    server.once('error', reject)
    answer.once('data', (text: Buffer) => resolve(text.toString().trim()))
    answer.once('end', () => reject(new Error('Xvfb did not start')))
  })
  const name = `:${number}`
  const manager = spawn('openbox', [], { env: { ...process.env, DISPLAY: name }, stdio: 'ignore' })
  for (const held of [server, server.stdin as Socket, answer, manager]) held.unref()
  return name
}
