import { chmodSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Dialogs; what opens files and addresses; what shows a file in its folder. */
const PROGRAMS = ['zenity', 'xdg-open', 'dbus-send'] as const
type Program = (typeof PROGRAMS)[number]

const PATIENCE_MS = 60_000

interface Call {
  program: string
  args: string[]
}

// Notes how it was called, then does what the next answer says. Without one a dialog is dismissed and a file opens.
const PROGRAM = `#!/bin/sh
desk=\${0%/bin/*}
name=\${0##*/}
call=$(date +%s%N)-$$
printf '%s\\0' "$name" "$@" > "$desk/$call" && mv "$desk/$call" "$desk/calls/$call"
for answer in "$desk/answers/$name"/*; do
  [ -e "$answer" ] || break
  mv "$answer" "$desk/given/$call" 2>/dev/null && exec sh "$desk/given/$call"
done
[ "$name" != zenity ]
`

/** Stands in for the programs of the system that show dialogs and open files and addresses. */
export class Desk {
  readonly folder: string

  /** The home of the application that it serves. */
  constructor(home: string) {
    const folder = join(home, 'desk')
    this.folder = folder
    for (const part of ['bin', 'calls', 'given']) mkdirSync(join(folder, part), { recursive: true })
    for (const program of PROGRAMS) {
      mkdirSync(join(folder, 'answers', program), { recursive: true })
      const path = join(folder, 'bin', program)
      writeFileSync(path, PROGRAM)
      chmodSync(path, 0o755)
    }
  }

  /** The next call of the program prints this and ends with this status: a chosen path, a pressed button. */
  answer(program: Program, output: string, status = 0): void {
    this.run(program, `printf '%s\\n' '${output.replaceAll("'", `'\\''`)}'\nexit ${status}`)
  }

  /** The next call runs this shell script instead. */
  run(program: Program, script: string): void {
    const name = `${Date.now()}-${String(++answers).padStart(4, '0')}`
    writeFileSync(join(this.folder, 'answers', program, name), script)
  }

  /** The next dialog stays open until the application closes it. */
  leaveOpen(): void {
    this.hold('zenity')
  }

  /** The next call lasts until the answer is called, or until the desk is cleared away. */
  hold(program: Program): () => void {
    const held = join(this.folder, `held-${++answers}`)
    writeFileSync(held, '')
    this.run(program, `while [ -e '${held}' ]; do sleep 0.1; done`)
    return () => rmSync(held)
  }

  /** Every call until now, the oldest first. */
  calls(): Call[] {
    const folder = join(this.folder, 'calls')
    return readdirSync(folder)
      .toSorted()
      .map((name) => {
        const [program = '', ...args] = readFileSync(join(folder, name), 'utf8').split('\0').slice(0, -1)
        return { program, args }
      })
  }

  /** Waits for a call with this text among its arguments. */
  async asked(text: string): Promise<Call> {
    for (const end = Date.now() + PATIENCE_MS; Date.now() < end;) {
      const call = this.calls().find(({ args }) => args.some((arg) => arg.includes(text)))
      if (call) return call
      await new Promise((resolve) => setTimeout(resolve, 30))
    }
    throw new Error(`Nobody asked for "${text}". Asked was: ${JSON.stringify(this.calls())}`)
  }
}

let answers = 0
