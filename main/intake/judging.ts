import type { judgeLater as handOver } from '../analyses/judging.ts'
import { logEntry } from '../app/log.ts'

/** Hands a file on to be judged in the background. The judges are loaded with the first one. */
export const judgeLater: typeof handOver = (file, siteId, stillWanted, pass) => {
  import('../analyses/judging.ts')
    .then((judging) => stillWanted() && judging.judgeLater(file, siteId, stillWanted, pass))
    .catch((error: Error) => logEntry('error', 'jugement', error.message))
}
