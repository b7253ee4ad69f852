// Development: a changed window shows at once, its state kept; a changed main part starts anew.
import { spawn, type ChildProcess } from 'node:child_process'
import { watch } from 'node:fs'
import { join } from 'node:path'
import { createServer } from 'vite'
import { handOnSignals } from './signals.ts'

const root = join(import.meta.dirname, '..')
const server = await createServer({ root: join(root, 'window'), configFile: join(root, 'vite.config.ts') })
await server.listen()
// Vite would close at this signal, and the window could no longer load what it needs to save and quit.
process.removeAllListeners('SIGTERM')
const address = server.resolvedUrls?.local[0]
console.log(`The window's page is at ${address}`)

let application: ChildProcess
let restarting: NodeJS.Timeout | undefined
start()

// A text or a rule of the trade reaches the window by itself; closing it for those would only be in the way.
for (const folder of ['main', 'bridge', 'desktop', 'indexer']) {
  watch(join(root, folder), { recursive: true }, (_event, file) => {
    if (!file?.endsWith('.ts') || file.endsWith('.test.ts')) return
    clearTimeout(restarting)
    restarting = setTimeout(restart, 200)
  })
}

handOnSignals(() => application)

function start(): void {
  const args = ['--disable-warning=ExperimentalWarning', 'main/main.ts', ...process.argv.slice(2)]
  const env = { ...process.env, QUILLBEAM_PAGE_SERVER: address }
  application = spawn(process.execPath, args, { cwd: root, stdio: 'inherit', env })
  application.once('exit', quit)
}

function restart(): void {
  application.off('exit', quit)
  application.once('exit', start)
  application.kill()
}

function quit(status: number | null): void {
  process.exit(status ?? 0)
}
