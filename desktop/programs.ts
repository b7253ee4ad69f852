import { spawn } from 'node:child_process'

interface Outcome {
  /** Null when the program is missing or was ended by us. */
  status: number | null
  output: string
  /** What it said on its error output, the end of it. */
  errors: string
  missing: boolean
}

/** Runs one of the system's programs, found on PATH. Texts are arguments, never part of a script. */
export function run(
  program: string,
  args: string[],
  options: { signal?: AbortSignal; env?: object; verbatim?: boolean } = {},
): Promise<Outcome> {
  return new Promise((resolve) => {
    const child = spawn(program, args, {
      stdio: ['ignore', 'pipe', 'pipe'],
      signal: options.signal,
      windowsVerbatimArguments: options.verbatim,
      env: { ...process.env, ...options.env },
    })
    let output = ''
    let errors = ''
    let missing = false
    child.stderr.setEncoding('utf8').on('data', (text: string) => (errors = (errors + text).slice(-2000)))
    child.stdout.setEncoding('utf8').on('data', (text: string) => (output += text))
    child.on('error', (error: NodeJS.ErrnoException) => {
      missing = error.code === 'ENOENT'
      if (missing) resolve({ status: null, output, errors: error.message, missing })
    })
    child.on('close', (status) => resolve({ status, output: output.replace(/\r?\n$/, ''), errors, missing }))
  })
}

let dialog = new AbortController()

/**
 * Runs a program that asks the user something, one at a time: where its dialog lies behind our window, whoever asks for it
 * again gets it in front. A double click opens a single one too.
 */
export async function runDialog(
  program: string,
  args: string[],
  options: { env?: object | Promise<object> } = {},
): Promise<Outcome> {
  const signal = nextDialog()
  return run(program, args, { env: await options.env, signal })
}

/** Closes the dialog that is open, for another one, which closes when the signal says so. */
export function nextDialog(): AbortSignal {
  dismissDialogs()
  return dialog.signal
}

/** Closes the dialog that is open, as if the user had. */
export function dismissDialogs(): void {
  dialog.abort()
  dialog = new AbortController()
}

/** Starts what opens a document or an address. Some openers stay until their document is closed: that is a success. */
export function launch(program: string, args: string[]): Promise<number | null> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { stdio: 'ignore', detached: true })
    child.unref()
    const timer = setTimeout(() => resolve(0), 5000)
    const end = (status: number | null) => {
      clearTimeout(timer)
      resolve(status)
    }
    child.once('exit', end).once('error', () => end(null))
  })
}
