import { spawn, type ChildProcess } from 'node:child_process'

let display: Promise<string> | undefined
const processes: ChildProcess[] = []

/** A screen of this test file's own, with a window manager; it ends with the process. */
export function ownDisplay(): Promise<string> {
  return (display ??= startDisplay())
}

async function startDisplay(): Promise<string> {
  // The server picks a free number itself and writes it to descriptor 3.
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1600x1000x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  processes.push(server)
  const number = await new Promise<string>((resolve, reject) => {
    server.on('error', reject)
    server.on('exit', () => reject(new Error('Xvfb did not start')))
    server.stdio[3]!.once('data', (text: Buffer) => resolve(text.toString().trim()))
  })
  const name = `:${number}`
  processes.push(spawn('openbox', [], { env: { ...process.env, DISPLAY: name }, stdio: 'ignore' }))
  for (const child of processes) child.unref()
  process.once('exit', endDisplay)
  return name
}

export function endDisplay(): void {
  for (const child of processes.splice(0).reverse()) child.kill()
  display = undefined
}
