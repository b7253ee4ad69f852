import { expect, test } from 'vitest'
import { emptyRouting, MAX_REVISION, type Connection, type Route, type Routing } from './treatments.ts'
import { applyProposal, routeFor, type RoutingProposal } from './routeTreatments.ts'

const NOW = '2026-07-15T08:00:00.000Z'

function aConnection(id: string, supports: Connection['supports'], text = ''): Connection {
  const profile = { id, revision: 1 }
  return { id, label: id, profile, endpoint: '', createdAt: NOW, supports, offers: { text }, credential: null }
}

const openai = aConnection('openai', { worksheet: 'openai-worksheet-gpt-5-mini', report: 'openai-report-gpt-4o' })
const azure = aConnection('azure', { worksheet: 'azure-worksheet' }, ' redaction ')
const route = routeFor(openai, 'worksheet')!

/** The report is written by OpenAI, and the transcription can change no more. */
function routing(): Routing {
  const stored = { ...emptyRouting(), connections: { openai, azure } }
  const written = routeFor(openai, 'report')!
  stored.assignments.report = { treatment: 'report', revision: 3, state: 'active', route: written, authorizedAt: NOW }
  stored.assignments.transcription.revision = MAX_REVISION
  return stored
}

test.each([
  [openai, 'worksheet', 'gpt-5-mini'],
  [openai, 'transcription', undefined],
  [azure, 'worksheet', 'redaction'],
  [aConnection('openrouter', { worksheet: 'openrouter-text-worksheet' }), 'worksheet', 'openai/gpt-5-mini'],
  [aConnection('ollama', { worksheet: 'ollama-worksheet' }, 'moi/modele'), 'worksheet', undefined],
  [{ ...openai, profile: { id: 'openai', revision: 2 } }, 'worksheet', undefined],
] as const)('connection %# names the model of a treatment, or cannot serve it', (connection, treatment, model) => {
  expect(routeFor(connection, treatment)?.requestedModel).toBe(model)
})

const worksheet = (change: Route): Partial<RoutingProposal> => ({ changes: { worksheet: change } })

test.each<[string, Partial<RoutingProposal>]>([
  ['traitement_inconnu', { changes: { sorting: 'off' } as never }],
  ['revision_manquante', { changes: { document_reading: 'off' } }],
  ['revision_perimee', { expectedRevisions: { report: 2 } }],
  ['revision_epuisee', { expectedRevisions: { transcription: MAX_REVISION } }],
  ['connexion_inconnue', worksheet({ ...route, connectionId: 'constructor' })],
  ['configuration_inconnue', worksheet({ ...route, connectionId: 'azure' })],
  ['configuration_inconnue', worksheet({ ...route, requestedModel: 'gpt-4o' })],
  ['configuration_inconnue', worksheet(routeFor(openai, 'report')!)],
  ['configuration_inconnue', worksheet({ ...routeFor(azure, 'worksheet')!, requestedModel: 'a/b' })],
  ['proposition_sur_actif', { changes: { worksheet: route, report: routeFor(openai, 'report')! } }],
])('a proposal is refused whole: %s (%#)', (code, proposal) => {
  const before = routing()
  const usual: RoutingProposal = { intent: 'propose', expectedRevisions: { worksheet: 1, report: 3 }, changes: {} }
  expect(applyProposal(before, { ...usual, ...proposal }, NOW)).toEqual({ ok: false, code })
  expect(before).toEqual(routing())
})

test('a proposal cannot vouch for a place: the evidence is the profile’s', () => {
  const flattered: Route = { ...route, evidence: { ...route.evidence, destination: { kind: 'this-device' } } }
  const changes = { worksheet: flattered, report: 'off' } as const
  const result = applyProposal(
    routing(),
    { intent: 'propose', expectedRevisions: { worksheet: 1, report: 3 }, changes },
    NOW,
  )
  expect(result.ok && result.settings.assignments).toEqual({
    ...routing().assignments,
    worksheet: { treatment: 'worksheet', revision: 2, state: 'proposed', route },
    report: { treatment: 'report', revision: 4, state: 'off', changedAt: NOW },
  })
})
