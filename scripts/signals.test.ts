/*
 * Checks in a separate process what happens to an interrupt, for a platform given by name. The
 * script hands signals to a fake child that only prints them, then interrupts itself. Its second
 * listener prints and closes the input that kept it running, so it ends with status 0 instead of
 * dying of the signal.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'

test.each([
  ['linux', 'handed on SIGINT\noutlived'],
  ['win32', 'outlived'],
])('on %s, Ctrl+C leaves the closing to the application', async (platform, said) => {
  const script = `import { handOnSignals } from ${JSON.stringify(new URL('signals.ts', import.meta.url))}
    handOnSignals(() => ({ kill: (signal) => console.log('handed on', signal) }), '${platform}')
    process.on('SIGINT', () => (console.log('outlived'), process.stdin.destroy()))
    process.stdin.resume()
    process.kill(process.pid, 'SIGINT')`
  const starter = spawn(process.execPath, ['--input-type=module', '-e', script])
  const [output, [status]] = await Promise.all([text(starter.stdout), once(starter, 'exit')])
  expect([output.trim(), status]).toEqual([said, 0])
})
