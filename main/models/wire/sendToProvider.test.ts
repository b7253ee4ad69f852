/*
 * Runs send in a child Node process whose environment names a proxy and a certificate file, once
 * for a public address and once for a local one. The proxy notes what it is asked for, which shows
 * that the first went through it and the second did not.
 */
import { execFile } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { KEYS, Providers } from '../testing/standInProviders.ts'

test.runIf(process.platform === 'linux')(
  'in an office, providers are reached through its proxy and with its certificate, and this machine without',
  async () => {
    const providers = await Providers.start()
    const seen: string[] = []
    // A plain HTTP request sent to the proxy would also be answered 200, so the status alone would
    // not give it away; its address in seen does.
    const proxy = createServer((request, response) => void response.end(seen.push(request.url ?? '').toString()))
    proxy.on('connect', (request, client) => {
      seen.push(request.url ?? '')
      const provider = connect(providers.port, '127.0.0.1', () => client.write('HTTP/1.1 200 OK\r\n\r\n'))
      // A socket error without a listener would be thrown and end the test process.
      for (const side of [client, provider]) side.on('error', () => {})
      client.pipe(provider).pipe(client)
    })
    await once(proxy.listen(0, '127.0.0.1'), 'listening')
    onTestFinished(() => {
      proxy.close()
      providers.stop()
    })
    const through = `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`
    const program = `
      import { send } from '${new URL('sendToProvider.ts', import.meta.url).href}'
      const request = { method: 'GET', headers: { authorization: 'Bearer ${KEYS.openai}' }, limitMs: 15000 }
      for (const address of process.argv.slice(1)) console.log((await send(address, request)).status + '')`
    const addresses = ['https://api.openai.com/v1/models', `${providers.localAddress}/api/tags`]
    // This is the child's whole environment, so a NO_PROXY set on the machine that runs the tests
    // has no effect.
    const env = { HTTPS_PROXY: through, HTTP_PROXY: through, SSL_CERT_FILE: providers.certificate.path }
    const args = ['--input-type=module', '-e', program, ...addresses]
    const { stdout } = await promisify(execFile)(process.execPath, args, { env })
    expect(stdout).toBe('200\n200\n')
    expect(new Set(seen)).toEqual(new Set(['api.openai.com:443']))
    // The handshake that found the certificate unknown carried no request.
    expect(providers.calls).toHaveLength(2)
  },
)
