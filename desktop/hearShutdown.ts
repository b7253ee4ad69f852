import { spawn } from 'node:child_process'

// A machine that shuts down ends every program at once, our window's browser before it could save. Linux tells those who
// ask a few seconds before, and waits for whoever holds a lock.
//
// macOS asks each program with a window to quit, ours included, which comes to us as the window's close button. Windows
// ends the browser and this process without a word that either would hear. What that costs is what has not been stored
// yet, a moment's work.

/** Prints what the system's session keeper tells, and ends with its own input: so the lock goes however we end. */
const LISTEN = `gdbus monitor --system --dest org.freedesktop.login1 --object-path /org/freedesktop/login1 &
cat > /dev/null
kill $!`

/** Calls when the machine is about to shut down, which it does once this process has ended. */
export function hearShutdown(name: string, shutdown: () => void, platform = process.platform): void {
  if (platform !== 'linux') return
  const lock = ['--what=shutdown', '--mode=delay', `--who=${name}`, '--why=Saving']
  const listener = spawn('systemd-inhibit', [...lock, 'sh', '-c', LISTEN], { stdio: ['pipe', 'pipe', 'ignore'] })
  listener.on('error', () => {})
  listener.stdin.on('error', () => {})
  let said = ''
  listener.stdout.setEncoding('utf8').on('data', (text: string) => {
    said = (said + text).slice(-1000)
    if (!/\.PrepareForShutdown \(true\b/.test(said)) return
    said = ''
    shutdown()
  })
  for (const held of [listener, listener.stdin, listener.stdout]) (held as unknown as { unref?(): void }).unref?.()
}
