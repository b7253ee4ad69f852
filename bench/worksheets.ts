/*
 * Times how long each kind of worksheet takes to compose over one large generated site, and
 * reports it beside a plain read of the same texts. The context and the judged facts are built
 * once before any timing, so their cost is in none of the figures.
 */
import { largeSite } from '../core/demo/largeSite.ts'
import { deriveRegister } from '../core/register/register.ts'
import { sentences } from '../core/search/search.ts'
import type { JudgedFacts, WorkflowId, WorksheetContext } from '../core/worksheetRecords.ts'
import { compose, WORKFLOWS } from '../core/worksheets/composeWorksheet.ts'
import { median, readThrough, report } from './tools/measure.ts'

/** Each kind of worksheet, once the texts have been read, against one plain read through all of them. */
export async function run(): Promise<void> {
  // 2000 times 20,000 gives the 40 million behind the "40 MB" in the label below, which is fixed
  // text and has to follow a change here.
  const site = largeSite({ pieces: 2000, length: 20_000, actions: 600, journal: 0 })
  const ctx: WorksheetContext = {
    ...site,
    language: 'fr',
    register: deriveRegister(site.actions, site.today),
    processed: new Set(),
  }
  const facts = judgedFacts(ctx)
  const plainRead = await median(9, () => readThrough(ctx.pieces))
  for (const workflow of Object.keys(WORKFLOWS) as WorkflowId[]) {
    const question = 'Quand est livrée la cage C ?'
    const composed = await median(9, () => compose(ctx, question, 'F-001', '09:00:00', workflow, { facts }))
    report(`the worksheet "${workflow}" of a site of 40 MB`, composed, 'one read through its texts', plainRead, 3)
  }
}

/** What a connected model would have judged: the penalties of eight contracts, and every decision. */
function judgedFacts({ pieces, reports }: WorksheetContext): JudgedFacts {
  const contracts = pieces.filter((piece) => piece.kind === 'contract').slice(0, 8)
  const fact = { carriedBy: null, operational: true, pending: true, tradeCode: 'GO' }
  // A decision's key is its report's id and its place from zero, so the third of report `r` is
  // `r:2`. All of them share the one `fact` object.
  return {
    penalties: Object.fromEntries(contracts.map((contract) => [contract.id, sentences(contract.text)[0]!])),
    decisions: Object.fromEntries(
      reports.flatMap((report) => report.decisions.map((_, index) => [`${report.id}:${index}`, fact])),
    ),
    read: ['penalties', 'decisions'],
  }
}
