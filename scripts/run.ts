// The project's tasks. `npm start` and the others come here through setup.js.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { buildWindow } from './buildWindow.ts'
import { handOnSignals } from './signals.ts'
import { requirePrograms } from './requirePrograms.ts'
import { runTool } from './runTool.ts'

const root = join(import.meta.dirname, '..')
const [task = 'open', ...rest] = process.argv.slice(2)

const tasks: Record<string, () => void | Promise<void>> = {
  async open() {
    requirePrograms('open')
    await buildWindow()
    become('main/main.ts', ...rest)
  },
  page() {
    become('scripts/page.ts', ...rest)
  },
  async test() {
    requirePrograms('test')
    await buildWindow()
    if (!(await namesTests(rest))) {
      check('tsc', ['-b'])
      check('oxlint', [])
      check('oxfmt', ['--check'], 'npx oxfmt')
    }
    check('vitest', ['run', ...rest])
  },
  dev() {
    requirePrograms('open')
    become('scripts/dev.ts', ...rest)
  },
  async bench() {
    requirePrograms('bench')
    await buildWindow()
    become('bench/bench.ts', ...rest)
  },
  async damage() {
    requirePrograms('test')
    await buildWindow()
    become('scripts/damage.ts', ...rest)
  },
  async films() {
    requirePrograms('films')
    await buildWindow()
    become('scripts/films.ts', ...rest)
  },
  async screens() {
    requirePrograms('test')
    await buildWindow()
    become('scripts/screens.ts', ...rest)
  },
  async package() {
    if (rest.includes('win32-x64')) requirePrograms('windowsPackage')
    await buildWindow()
    become('scripts/package.ts', ...rest)
  },
  async windows() {
    requirePrograms('windows')
    await buildWindow()
    become('scripts/windows.ts', ...rest)
  },
  sign() {
    become('scripts/sign.ts', ...rest)
  },
}

const run = tasks[task]
if (!run) {
  console.error(`Unknown task "${task}". There are: ${Object.keys(tasks).join(', ')}.`)
  process.exit(2)
}
await run()

/** Whether somebody wants certain files of tests, and nothing else. */
async function namesTests(args: string[]): Promise<boolean> {
  const { parseCLI } = await import('vitest/node')
  return parseCLI(['vitest', 'run', ...args], { allowUnknownOptions: true }).filter.length > 0
}

/** Runs one of the project's own tools and stops at the first that fails. `remedy` is a command that mends it. */
function check(tool: string, args: string[], remedy?: string): void {
  const started = Date.now()
  const status = runTool(root, tool, args)
  if (status !== 0) {
    console.error(`${tool} found something to mend.${remedy ? ` Run: ${remedy}` : ''}`)
    process.exit(status || 1)
  }
  console.log(`${tool}: ${((Date.now() - started) / 1000).toFixed(1)} s`)
}

/** Hands this terminal over to one of our programs: its signals go there, its exit status comes back. */
function become(file: string, ...args: string[]): void {
  const child = spawn(process.execPath, ['--disable-warning=ExperimentalWarning', file, ...args], {
    cwd: root,
    stdio: 'inherit',
    // What was compiled once is ready at the next start.
    env: { ...process.env, NODE_COMPILE_CACHE: join(root, 'node_modules', '.cache', 'compiled') },
  })
  handOnSignals(() => child)
  child.on('exit', (code, signal) => process.exit(code ?? (signal ? 1 : 0)))
}
