import { basename } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import { TRADES } from '../../core/register/trades.ts'
import { base } from '../app/engine.ts'
import { requireAccessible } from '../app/paths.ts'
import { routedConfig } from '../models/authorization.ts'
import { isLocalOnly } from '../models/operation.ts'
import { analyse } from './operation.ts'

/** What the window asks of a model. Each analysis is loaded when it is first asked for. */
export const analysisRequests = {
  async rewriteWithModel(ctx, question, draft) {
    const { review } = await import('./worksheets/reviews.ts')
    return analyse('worksheet', (analysis) => review(ctx, question, draft, analysis))
  },

  prepareReview: async (siteId) => (await import('./worksheets/reviews.ts')).prepareReview(siteId),

  demoWithModel: async () => (await import('./rehearsal.ts')).rehearse(),

  async extractCommitments(input) {
    const { extractCommitments } = await import('./commitments.ts')
    const routed = routedConfig(base(), 'commitment_extraction', isLocalOnly())
    // The window knows which treatments are in service. Of a key that is missing it knows nothing, and would believe us.
    if (!routed.ok && routed.code.startsWith('traitement_')) return []
    return analyse('commitment_extraction', ({ transport, usage, judge }) => {
      return extractCommitments(input, transport, usage, judge)
    })
  },

  async extractReport(input) {
    const { extractReport } = await import('./reportExtraction.ts')
    return analyse('report', async ({ transport, usage, judge, operationId }) => {
      return { ...(await extractReport({ ...input, trades: TRADES }, transport, usage, judge)), operationId }
    })
  },

  async judgeKind(path, text) {
    requireAccessible(path)
    const { judgedKind } = await import('./judging.ts')
    const kind = await judgedKind(basename(path), text)
    return kind === undefined ? 'pending' : kind
  },
} satisfies Partial<Handlers>
