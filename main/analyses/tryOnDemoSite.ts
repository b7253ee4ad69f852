import { DEMO_QUESTION, demoDraft } from '../../core/demo/demoQuestion.ts'
import { refuse } from '../../core/failureCodes.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { Worksheet } from '../../core/worksheetRecords.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { withModel } from '../models/callModel.ts'
import { rewriteWithModel } from './worksheets/rewriteWithModel.ts'

/** Shows what a model makes of a worksheet before the user has activated it: so only the invented site is ever sent. */
export function rehearse(): Promise<{ draft: Worksheet; rewritten: Worksheet }> {
  return shutdownWork.untilClosing(async (signal) => {
    const { ctx, draft } = demoDraft(DEMO_QUESTION)
    if (ctx.site.id !== DEMO_SITE_ID) refuse('site_unknown')
    const rewritten = await withModel(
      'worksheet',
      null,
      ({ transport, usage }) => rewriteWithModel(ctx, DEMO_QUESTION, draft, transport, usage),
      { allowProposed: true, signal },
    )
    return { draft, rewritten }
  })
}
