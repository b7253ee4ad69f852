import type { Handlers } from '../../bridge/operations.ts'
import { requireAccessible } from '../app/paths.ts'

/** What the window asks about files and their content: `readFiles`, `readPiece`, `pickFolder` and the like go here. */
export const intakeRequests = {
  /** No model judges yet, so the question stays open. */
  judgeKind(path) {
    requireAccessible(path)
    return 'pending'
  },

  extractCommitments: () => [],
} satisfies Partial<Handlers>
