import { createModelQueue } from '../../../core/models/modelQueueOrder.ts'
import { bridge } from '../bridge.ts'

/** What the open site's pieces are asked about, two at a time. */
export const modelQueue = createModelQueue(2, (treatment) => bridge().modelTurn(treatment))
