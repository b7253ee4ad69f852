import { basename, dirname } from 'node:path'
import { run, runDialog } from './programs.ts'
import type { SystemDesk } from './linuxDialogs.ts'

// Written from the manuals; the texts reach the scripts as arguments only. A word of ours stands before them: a text that
// begins with a hyphen would otherwise be an option, and "-e" gives another script.

const script = (lines: string) => ['-e', `on run argv\nset argv to rest of argv\n${lines}\nend run`, 'texts']

export const macDesk: SystemDesk = {
  async pick({ what, title, message, filters = [] }) {
    const types = filters.flatMap(({ extensions }) => extensions).filter((extension) => extension !== '*')
    const ofType = types.length ? ' of type (items 2 thru -1 of argv)' : ''
    const choose = what === 'folder' ? 'choose folder' : 'choose file'
    const lines = `return POSIX path of (${choose} with prompt (item 1 of argv)${what === 'folder' ? '' : ofType})`
    return chosen([...script(lines), message ?? title ?? '', ...types])
  },

  async save({ title, path }) {
    const place = path && dirname(path) !== '.' ? ' default location (POSIX file (item 3 of argv))' : ''
    const lines = `return POSIX path of (choose file name with prompt (item 1 of argv) default name (item 2 of argv)${place})`
    return chosen([...script(lines), title ?? '', path ? basename(path) : '', path ? dirname(path) : ''])
  },

  async ask({ kind, message, detail, buttons, defaultId, cancelId }) {
    const look = { error: 'critical', warning: 'warning', question: 'informational' }[kind]
    const cancel = buttons.length > 1 ? ` cancel button ${cancelId + 1}` : ''
    const lines = `return button returned of (display alert (item 1 of argv) message (item 2 of argv) as ${look} buttons (items 3 thru -1 of argv) default button ${defaultId + 1}${cancel})`
    const pressed = await dialog([...script(lines), message, detail ?? '', ...buttons])
    return pressed ? buttons.indexOf(pressed) : cancelId
  },

  async openPath(path) {
    const { status } = await run('open', [path])
    return status === 0 ? '' : 'no program on this machine opens it'
  },

  async openAddress(address) {
    const { status } = await run('open', [address])
    if (status !== 0) throw new Error('no program on this machine opens it')
  },

  async reveal(path) {
    const { status } = await run('open', ['-R', path])
    if (status !== 0) throw new Error('the file does not exist')
  },
}

async function chosen(args: string[]): Promise<string | null> {
  return (await dialog(args)).replace(/(.)\/$/, '$1') || null
}

/** What a script fails with when its dialog was closed. */
const CANCELLED = '(-128)'

/** Answers what the user chose; nothing when the dialog was closed, by the user or by us. */
async function dialog(args: string[]): Promise<string> {
  const { status, output, errors, missing } = await runDialog('osascript', args)
  if (missing || (status && !errors.includes(CANCELLED))) throw new Error('dialog_unavailable', { cause: errors })
  return status === 0 ? output : ''
}
