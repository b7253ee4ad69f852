import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeNotices } from './thirdPartyNotices.ts'

const root = join(import.meta.dirname, '..')
const mark = join(root, 'dist', 'window.mark')
const sources = ['core', 'locales', 'bridge', 'window', 'package-lock.json', 'vite.config.ts']

/** Builds the window into dist/window, unless nothing that it is made of has changed since the last time. */
export async function buildWindow(): Promise<void> {
  const state = stateOf(sources)
  if (existsSync(mark) && readFileSync(mark, 'utf8') === state) return
  const { build } = await import('vite')
  // Built beside and moved into place: an application that is running keeps a whole window to load.
  const fresh = join(root, 'dist', `window.${process.pid}`)
  await build({
    root: join(root, 'window'),
    configFile: join(root, 'vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: fresh, emptyOutDir: true },
  })
  const target = join(root, 'dist', 'window')
  const old = `${fresh}.old`
  try {
    if (existsSync(target)) renameSync(target, old)
    renameSync(fresh, target)
  } catch (error) {
    // Another command that was started at the same time has just put the same window there.
    if (!existsSync(target)) throw error
  }
  for (const left of [fresh, old]) rmSync(left, { recursive: true, force: true })
  writeNotices(root)
  writeFileSync(mark, state)
}

function stateOf(paths: string[]): string {
  const hash = createHash('sha256')
  const visit = (path: string): void => {
    const stat = statSync(path)
    if (stat.isDirectory()) for (const name of readdirSync(path).toSorted()) visit(join(path, name))
    else if (!/\.test\.tsx?$/.test(path)) hash.update(`${path} ${stat.size} ${stat.mtimeMs}\n`)
  }
  for (const path of paths) visit(join(root, path))
  return hash.digest('hex')
}
