import { composeReport, type ReportExtraction } from '../../core/reports/draftFromMeeting.ts'
import type { ReportComposition } from '../../core/siteState.ts'
import { TRANSCRIPT_FILE, TUTORIAL_DATE, TUTORIAL_PEOPLE } from '../../core/demo/tutorialMeeting.ts'
import { coordinatorTitle } from '../store/firmAndCoordinator.ts'
import { getState } from '../store/state.ts'

/** The report that the tutorial supplies to whoever has no model write one. */
export function suppliedComposition(): ReportComposition {
  const { site, firm } = getState()
  const member = firm.members.find(({ id }) => id === site.coordinatorReferentId) ?? firm.members[0]
  return composeReport({
    site,
    firm,
    pieces: [],
    extraction: TUTORIAL_EXTRACTION,
    actions: [],
    stakeholders: [],
    number: 1,
    date: TUTORIAL_DATE,
    sources: [{ kind: 'note', label: TRANSCRIPT_FILE, meta: 'Exemple fictif · brouillon préparé' }],
    // The example's report speaks French, whatever the language of the user's documents.
    ...(member && { signatory: { name: member.name, title: coordinatorTitle({ coordinatorTitle: '' }, 'fr') } }),
  })
}

/** What a model would have made of the meeting, except for the action's owner, which the learner fills in. */
const TUTORIAL_EXTRACTION: Omit<ReportExtraction, 'operationId'> = {
  language: 'fr',
  summary: 'L’accès piéton côté cour est maintenu. Le plan d’éclairage du hall est attendu avant la prochaine réunion.',
  attendees: [
    { name: TUTORIAL_PEOPLE.coordinator, role: 'OPC' },
    { name: TUTORIAL_PEOPLE.electrician, company: TUTORIAL_PEOPLE.firm },
  ],
  decisions: [{ description: 'L’accès piéton côté cour reste ouvert pendant les travaux.' }],
  actionItems: [
    {
      description: "Transmettre le plan d'éclairage du hall",
      owner: 'À confirmer',
      deadline: '2026-09-22',
      trade: 'ELEC',
      priority: 'medium',
    },
  ],
  blockers: [],
  defects: [],
  nextMeeting: { date: '2026-09-24', location: 'Sur le chantier' },
}
