import { spawn } from 'node:child_process'
import { pathToFileURL } from 'node:url'

// Counts what a program asks of the disk and of SQLite, and ends it before one of these calls. A file that is being
// written at that moment is left half.
const WATCH = `
import fs from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { DatabaseSync, StatementSync } from 'node:sqlite'
let left = Number(process.argv[1])
const { writeFileSync, readFileSync } = fs
const half = (content) => content.slice(0, content.length / 2)
function watch(owner, name, cutOff) {
  const real = owner[name]
  owner[name] = function (...args) {
    if (--left !== 0) return real.apply(this, args)
    cutOff?.(...args)
    process.kill(process.pid, 'SIGKILL')
  }
}
for (const name of ['mkdtempSync', 'fsyncSync', 'renameSync', 'rmSync']) watch(fs, name)
watch(fs, 'writeFileSync', (path, content) => writeFileSync(path, half(content)))
watch(fs, 'copyFileSync', (from, to) => writeFileSync(to, half(readFileSync(from))))
if (process.argv[2] !== 'files') {
  watch(DatabaseSync.prototype, 'exec')
  watch(StatementSync.prototype, 'run')
}
syncBuiltinESMExports()
`

/**
 * Runs a few lines in a process of their own, which is killed at its nth step. They know the file's exports as `it`.
 * False when they came to their end before. With "files" what SQLite is asked is no step.
 */
export function killedAt(step: number, file: string, lines: string, steps: 'files' | 'all' = 'all'): Promise<boolean> {
  const program = `const it = await import(${JSON.stringify(pathToFileURL(file))})\n${WATCH}\n${lines}`
  const child = spawn(process.execPath, ['--no-warnings', '--input-type=module', '-e', program, String(step), steps])
  let complaint = ''
  child.stderr.on('data', (text) => (complaint += text))
  return new Promise((resolve, reject) => {
    child.on('close', (status, signal) => (status ? reject(new Error(complaint)) : resolve(signal === 'SIGKILL')))
  })
}

/** Tries every step in turn, a few at a time, until one try was not killed any more. Answers how many were. */
export async function atEveryStep(attempt: (step: number) => Promise<boolean>): Promise<number> {
  for (let done = 0; ; done += 4) {
    const killed = await Promise.all([1, 2, 3, 4].map((step) => attempt(done + step)))
    if (killed.includes(false)) return done + killed.indexOf(false)
  }
}
