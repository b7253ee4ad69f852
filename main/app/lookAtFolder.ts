import type { Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import { shutdownWork } from './quitApplication.ts'

// A network share that hangs answers after minutes, or never. Each question about it holds one of the four threads with which
// Node.js asks about files, for as long.

const ASKED_ANEW_MS = 60_000
const PATIENCE_MS = 30_000
/** Whatever hangs, one thread is left for the other disks. */
const MOST_UNANSWERED = 3

/** The last question about each folder, while it is unanswered. */
const asked = new Map<string, { at: number; answer: Promise<Stats> }>()
let unanswered = 0

/**
 * What the system says of a folder. All who want to know wait for the same answer. After a minute the system is asked anew:
 * where a share was mounted again, only that question is answered.
 */
export function lookAtFolder(dir: string): Promise<Stats> {
  const last = asked.get(dir)
  if (last && (unanswered >= MOST_UNANSWERED || Date.now() - last.at < ASKED_ANEW_MS)) return last.answer
  unanswered++
  const answer = stat(dir).finally(() => {
    unanswered--
    asked.delete(dir)
  })
  asked.set(dir, { at: Date.now(), answer })
  return answer
}

/**
 * Before checks that would hold up everything until these folders' shares answer. What they say is left to the checks. Who
 * has waited for half a minute is told that a share is away: nothing must open by itself when it comes back.
 */
export async function foldersAnswer(dirs: readonly string[]): Promise<void> {
  const late = Promise.withResolvers<never>()
  const timer = setTimeout(() => late.reject(new Error('ETIMEDOUT: the share does not answer')), PATIENCE_MS)
  // One after the other: several on the same share would hold a thread each.
  const answers = async () => {
    for (const dir of dirs) await lookAtFolder(dir).catch(() => {})
  }
  await shutdownWork.untilClosing(() => Promise.race([answers(), late.promise])).finally(() => clearTimeout(timer))
}
