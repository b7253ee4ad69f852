import { spawn } from 'node:child_process'
import { rmSync } from 'node:fs'
import { type AddressInfo, createServer, type Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { findBrowser } from '../../desktop/startBrowser.ts'

/**
 * Starts this machine's browser for each that the application starts under Wine. Answers the port at which it listens.
 * `pathHere` says where a path of that Windows lies.
 */
export function startRelay(env: NodeJS.ProcessEnv, pathHere: (path: string) => string): Promise<number> {
  const server = createServer((line) => {
    let head = Buffer.alloc(0)
    line.on('error', () => {})
    line.on('data', function hear(piece: Buffer) {
      head = Buffer.concat([head, piece])
      const end = head.indexOf(0)
      if (end < 0) return
      line.off('data', hear)
      connect(line, wordsOf(head.toString('utf8', 0, end)).slice(1), head.subarray(end + 1))
    })
  })

  function connect(line: Socket, words: string[], first: Buffer): void {
    const [option = '', folder = ''] = words.find((word) => word.startsWith('--user-data-dir'))?.split(/=(.*)/s) ?? []
    const profile = pathHere(folder)
    const args = words.map((word) => (word.startsWith(option) ? `${option}=${profile}` : word))
    // What users install opens no debugging port, but whoever checks it must see its window.
    if (!args.includes('--headless')) args.unshift('--remote-debugging-port=0')
    if (process.getuid?.() === 0) args.unshift('--no-sandbox', '--test-type')
    const browser = spawn(findBrowser()!, args, { env, stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
    const [requests, answers] = [browser.stdio[3] as Duplex, browser.stdio[4] as Duplex]
    for (const pipe of [requests, answers]) pipe.on('error', () => {})
    requests.write(first)
    line.pipe(requests)
    answers.pipe(line)
    line.on('close', () => browser.kill('SIGKILL'))
    browser.on('exit', () => {
      // Links, which Wine can neither read nor remove.
      for (const name of ['Lock', 'Cookie', 'Socket']) rmSync(`${profile}/Singleton${name}`, { force: true })
      line.end()
    })
  }

  return new Promise((resolve) => {
    server.listen(0, '127.0.0.1', () => resolve((server.address() as AddressInfo).port)).unref()
  })
}

/** A command line as Windows programs take it apart, as far as ours go. */
function wordsOf(line: string): string[] {
  return (line.match(/(?:[^\s"]|"[^"]*")+/g) ?? []).map((word) => word.replaceAll('"', ''))
}
