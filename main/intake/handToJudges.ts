import type { judgeLater as handOver, judgmentsFollow as follow } from '../analyses/judgingQueue.ts'
import { owedTo } from '../analyses/owedJudgments.ts'
import { logEntry } from '../app/log.ts'

/** Hands a file on to be judged in the background. The judges are loaded with the first one. */
export const judgeLater: typeof handOver = (file, siteId, stillWanted, pass) => {
  withJudges((judging) => stillWanted() && judging.judgeLater(file, siteId, stillWanted, pass))
}

/** Goes on with the files of a folder that were still to be judged when it was left. */
export function judgeOwed(siteId: string | null, stillWanted: () => boolean): void {
  if (owedTo(siteId).length > 0) withJudges((judging) => stillWanted() && judging.judgeOwed(siteId, stillWanted))
}

function withJudges(work: (judging: typeof import('../analyses/judgingQueue.ts')) => unknown): void {
  import('../analyses/judgingQueue.ts').then(work).catch((error: Error) => logEntry('error', 'jugement', error.message))
}

/** What was judged of a file holds for it wherever it lies. */
export const judgmentsFollow: typeof follow = (siteId, from, to) => {
  withJudges((judging) => judging.judgmentsFollow(siteId, from, to))
}
