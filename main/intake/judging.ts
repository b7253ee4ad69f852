import type { judgeLater as handOver, judgmentsFollow as follow } from '../analyses/judging.ts'
import { logEntry } from '../app/log.ts'

/** Hands a file on to be judged in the background. The judges are loaded with the first one. */
export const judgeLater: typeof handOver = (file, siteId, stillWanted, pass) => {
  import('../analyses/judging.ts')
    .then((judging) => stillWanted() && judging.judgeLater(file, siteId, stillWanted, pass))
    .catch((error: Error) => logEntry('error', 'jugement', error.message))
}

/** What was judged of a file holds for it wherever it lies. */
export const judgmentsFollow: typeof follow = (siteId, from, to) => {
  import('../analyses/judging.ts')
    .then((judging) => judging.judgmentsFollow(siteId, from, to))
    .catch((error: Error) => logEntry('error', 'jugement', error.message))
}
