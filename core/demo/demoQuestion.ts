import { deriveRegister } from '../register/register.ts'
import type { Worksheet, WorksheetContext } from '../worksheetRecords.ts'
import { compose } from '../worksheets/composeWorksheet.ts'
import { DOSSIER } from './demoDossier.ts'

// The one question on which a newly connected model shows what it makes of a worksheet.

export const DEMO_QUESTION = 'Quand est livrée la cage C ?'

/** In French whatever the settings say: so are its pieces. */
function demoContext(): WorksheetContext {
  const { site, firm, today, pieces, actions, reports, emails, stakeholders, teams } = structuredClone(DOSSIER)
  const register = deriveRegister(actions, today)
  return {
    language: 'fr',
    site,
    firm,
    today,
    pieces,
    register,
    reports,
    emails,
    stakeholders,
    teams,
    processed: new Set(),
  }
}

export function demoDraft(question = DEMO_QUESTION): { ctx: WorksheetContext; draft: Worksheet } {
  const ctx = demoContext()
  return { ctx, draft: compose(ctx, question, 'F-000', '09:00:00') }
}
