/*
 * Connects the window's requests to the analyses, which are imported on first use. Worksheets and
 * reports run directly through analyse, while commitments go through analyseInTurn under a key;
 * both hand the analysis its transport, usage and judge.
 */
import { basename } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import { textDigest } from '../../core/fileRevision.ts'
import { TRADES } from '../../core/register/trades.ts'
import { requireAccessible } from '../app/allowedPaths.ts'
import { analyse, analyseInTurn, turnOf } from './runAnalysis.ts'

/** What the window asks of a model. Each analysis is loaded when it is first asked for. */
export const analysisRequests = {
  async rewriteWithModel(ctx, question, draft, unasked = false) {
    const { review } = await import('./worksheets/runReviews.ts')
    return analyse('worksheet', (analysis) => review(ctx, question, draft, analysis), { unasked })
  },

  prepareReview: async (siteId) => (await import('./worksheets/runReviews.ts')).prepareReview(siteId),

  demoWithModel: async () => (await import('./tryOnDemoSite.ts')).rehearse(),

  async extractCommitments(input) {
    const { extractCommitments } = await import('./findCommitments.ts')
    const { ref, text } = input.piece
    // The key joins the ref with a digest of the text, so a piece whose text has changed counts as
    // a different one.
    return analyseInTurn('commitment_extraction', `${ref} ${textDigest(text)}`, ({ transport, usage, judge }) => {
      return extractCommitments(input, transport, usage, judge)
    })
  },

  async extractReport(input) {
    const { extractReport } = await import('./reportFromTranscript.ts')
    return analyse('report', async ({ transport, usage, judge, operationId }) => {
      // TRADES is spread last and so replaces any trades in the input. The operationId lets the
      // caller find the execution record.
      return { ...(await extractReport({ ...input, trades: TRADES }, transport, usage, judge)), operationId }
    })
  },

  async judgeKind(path, text) {
    // The path is checked before anything is loaded or judged, and only its base name goes on.
    requireAccessible(path)
    const { judgedKind } = await import('./judgingQueue.ts')
    return judgedKind(basename(path), text)
  },

  modelTurn: turnOf,
} satisfies Partial<Handlers>
