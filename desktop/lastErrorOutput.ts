import type { ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'

const KEPT_CHARACTERS = 8000
const LINES = 4
/** Processes that it has started may keep its output open. */
const LATE_WORDS_MS = 300
/** "[1234:1234:1226/130551.123:ERROR:ui/ozone/platform/x11.cc:257] " */
const LOG_MARK = /^\[[\d:/.]+\w+:[^\]]*\] /
/** What a browser says at every start, and the trace of its stack. */
const CHATTER = /^DevTools listening|dbus|^#\d+ |^\s|^\[end of stack|^$/i

/** Keeps what a browser writes as its errors. The answer tells how it has ended, with the last of that. */
export function listenTo({ stderr }: ChildProcess): (how: string) => Promise<string> {
  let said = ''
  stderr?.setEncoding('utf8').on('data', (text: string) => (said = (said + text).slice(-KEPT_CHARACTERS)))
  const closed = stderr && once(stderr, 'close').catch(() => {})
  return async (how) => {
    await Promise.race([closed, wait(LATE_WORDS_MS)])
    const lines = said.split('\n').filter((line) => !CHATTER.test(line))
    return [how, ...lines.slice(-LINES).map((line) => line.replace(LOG_MARK, ''))].join('\n')
  }
}
