import type { Handlers } from '../../bridge/operations.ts'

/** What the window asks about files and their content: `readFiles`, `readPiece`, `pickFolder` and the like go here. */
export const intakeRequests = {} satisfies Partial<Handlers>
