import { DOSSIER, WORKSHEETS } from '../core/demo/demoDossier.ts'
import { deriveRegister } from '../core/register/register.ts'
import type { WorkflowId } from '../core/worksheetRecords.ts'
import { compose, WORKFLOWS } from '../core/worksheets/composeWorksheet.ts'

/** Every worksheet of the demonstration site in both languages, and those that rest on judged facts, as JSON. */
export function allWorksheets(): string {
  const register = deriveRegister(DOSSIER.actions, DOSSIER.today)
  const composed = (['fr', 'en'] as const).flatMap((language) =>
    (Object.keys(WORKFLOWS) as WorkflowId[]).map((workflow) =>
      compose(
        { ...DOSSIER, language, register, processed: new Set() },
        'Quand est livrée la cage C ?',
        'F-001',
        '09:00:00',
        workflow,
      ),
    ),
  )
  return JSON.stringify([...composed, WORKSHEETS])
}
