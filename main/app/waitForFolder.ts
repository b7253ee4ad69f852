import { lookAtFolder } from './lookAtFolder.ts'
import { shutdownWork } from './quitApplication.ts'

const PATIENCE_MS = 30_000

/**
 * Before checks that would hold up everything until the share of this folder answers. What it says is left to them. Who has
 * waited for half a minute is told that the share is away: nothing must open by itself when it comes back.
 */
export async function folderAnswers(dir: string): Promise<void> {
  const answers = lookAtFolder(dir).then(
    () => true,
    () => true,
  )
  const late = Promise.withResolvers<boolean>()
  const timer = setTimeout(late.resolve, PATIENCE_MS, false)
  const isThere = await shutdownWork
    .untilClosing(() => Promise.race([answers, late.promise]))
    .finally(() => clearTimeout(timer))
  if (!isThere) throw new Error('ETIMEDOUT: the share does not answer')
}
