import { DEMO_QUESTION, demoDraft } from '../../core/demo/rehearsal.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { Worksheet } from '../../core/worksheetRecords.ts'
import { shutdownWork } from '../app/shutdown.ts'
import { guardFor, operation, routeOrRefuse, usageOptionsFor } from '../models/operation.ts'
import { createTransport } from '../models/transport.ts'
import { rewriteWithModel } from './worksheets/rewrite.ts'

const PROPOSED = { allowProposed: true }

/** Shows what a model makes of a worksheet before the user has activated it: so only the invented site is ever sent. */
export function rehearse(): Promise<{ draft: Worksheet; rewritten: Worksheet }> {
  return shutdownWork.untilClosing(async (signal) => {
    const { ctx, draft } = demoDraft(DEMO_QUESTION)
    if (ctx.site.id !== DEMO_SITE_ID) throw new Error('site_unknown')
    const transport = createTransport(routeOrRefuse('worksheet', PROPOSED))
    const usage = usageOptionsFor('worksheet', operation(guardFor('worksheet', PROPOSED), undefined, { signal }))
    return { draft, rewritten: await rewriteWithModel(ctx, DEMO_QUESTION, draft, transport, usage) }
  })
}
