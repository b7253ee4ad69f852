import type { Stats } from 'node:fs'
import { stat } from 'node:fs/promises'
import { setTimeout as wait } from 'node:timers/promises'
import { silentFolders } from './realPaths.ts'

// A network share that hangs answers after minutes, or never. Each question about it holds one of the four threads with which
// Node.js asks about files, for as long.

const ASKED_ANEW_MS = 60_000
const GLANCE_MS = 500
/** Whatever hangs, one thread is left for the other disks. */
const MOST_UNANSWERED = 3

/** The folders of which the system has yet to say something, and when it was asked last. */
const asked = new Map<string, { at: number; answer: PromiseWithResolvers<Stats> }>()
let unanswered = 0

/**
 * What the system says of a folder. All who want to know wait for the same answer. After a minute the system is asked anew:
 * where a share was mounted again, only that question is answered.
 */
export function lookAtFolder(dir: string): Promise<Stats> {
  const last = asked.get(dir)
  if (last && (unanswered >= MOST_UNANSWERED || Date.now() - last.at < ASKED_ANEW_MS)) return last.answer.promise
  const answer = last?.answer ?? Promise.withResolvers<Stats>()
  asked.set(dir, { at: Date.now(), answer })
  unanswered++
  stat(dir)
    .finally(() => {
      unanswered--
      silentFolders.delete(dir)
      if (asked.get(dir)?.answer === answer) asked.delete(dir)
    })
    .then(answer.resolve, answer.reject)
  return answer.promise
}

/** The same for whoever cannot go on without an answer, however long that takes. */
export function untilFolderAnswers(dir: string): Promise<Stats> {
  const anew = setInterval(() => void lookAtFolder(dir).catch(() => {}), ASKED_ANEW_MS + 1000)
  return lookAtFolder(dir).finally(() => clearInterval(anew))
}

/** Before a path is compared with where these folders lie: finds those that everything would have to wait for. */
export async function findSilent(dirs: readonly string[]): Promise<void> {
  for (const dir of dirs) {
    const answers = lookAtOneMore(dir)?.then(
      () => false,
      () => false,
    )
    if (!answers || (await Promise.race([answers, wait(GLANCE_MS, true)]))) silentFolders.add(dir)
  }
}

/** Many sites may lie on the share that hangs. */
function lookAtOneMore(dir: string): Promise<Stats> | undefined {
  return unanswered < MOST_UNANSWERED - 1 || asked.has(dir) ? lookAtFolder(dir) : undefined
}
