import type { Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { overlapping, silentFolders } from './realPaths.ts'

// A network share that hangs answers after minutes, or never. Each question about it holds one of the four threads with which
// Node.js asks about files, for as long.

const ASKED_ANEW_MS = 60_000
const GLANCE_MS = 500
const PATIENCE_MS = 30_000
/** Whatever hangs, one thread is left for the other disks, and another one to ask about them. */
const MOST_UNANSWERED = 3
const MOST_ASKED_ANEW = 2

/** The folders of which the system has yet to say something, and when it was asked last. */
const asked = new Map<string, { at: number; answer: PromiseWithResolvers<Stats> }>()
let unanswered = 0

/**
 * What the system says of a folder or a file. All who want to know wait for the same answer. After a minute the system is
 * asked anew: where a share was mounted again, only that question is answered.
 */
export function lookAtFolder(path: string): Promise<Stats> {
  const last = asked.get(path)
  if (last && (unanswered >= MOST_ASKED_ANEW || Date.now() - last.at < ASKED_ANEW_MS)) return last.answer.promise
  const beside = last || unanswered < MOST_UNANSWERED ? undefined : askedBeside(path)
  if (beside !== undefined) {
    return lookAtFolder(beside)
      .catch(() => {})
      .then(() => lookAtFolder(path))
  }
  const answer = last?.answer ?? Promise.withResolvers<Stats>()
  asked.set(path, { at: Date.now(), answer })
  unanswered++
  stat(path)
    .finally(() => {
      unanswered--
      silentFolders.delete(path)
      if (asked.get(path)?.answer === answer) asked.delete(path)
    })
    .then(answer.resolve, answer.reject)
  return answer.promise
}

/** What is still unanswered in the same place: where that hangs, a question about this path would only hold one more thread. */
function askedBeside(path: string): string | undefined {
  return [...asked.keys()].find((other) => dirname(other) === dirname(path) || overlapping(other, path))
}

/** The same for whoever cannot go on without an answer, however long that takes. */
export function untilFolderAnswers(dir: string): Promise<Stats> {
  const anew = setInterval(() => void lookAtFolder(dir).catch(() => {}), ASKED_ANEW_MS + 1000)
  return lookAtFolder(dir).finally(() => clearInterval(anew))
}

/**
 * Before checks that would hold up everything until the share of this folder answers. What it says is left to them. Who has
 * waited for half a minute is told that the share is away: nothing must open by itself when it comes back.
 */
export async function folderAnswers(dir: string): Promise<void> {
  const late = Promise.withResolvers<never>()
  const timer = setTimeout(() => late.reject(new Error('ETIMEDOUT: the share does not answer')), PATIENCE_MS)
  const answer = lookAtFolder(dir).catch(() => {})
  await Promise.race([answer, late.promise]).finally(() => clearTimeout(timer))
}

/** Before a path is compared with where these folders lie: finds those that everything would have to wait for. */
export async function findSilent(dirs: readonly string[]): Promise<void> {
  for (const dir of dirs) {
    if (silentFolders.has(dir) && askedBeside(dir) !== undefined) continue
    const answers = lookAtFolder(dir).then(
      () => false,
      () => false,
    )
    if (await Promise.race([answers, wait(GLANCE_MS, true)])) silentFolders.add(dir)
  }
}
