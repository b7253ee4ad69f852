import { expect, test } from 'vitest'
import { aPiece, aStakeholder, anAction } from '../../core/worksheets/testSite.ts'
import { textOf } from '../../locales/text.ts'
import { buildExtractionUserMessage, repairExtraction } from '../../main/analyses/reportFromTranscript.ts'
import { scriptedAnswer } from '../../scenarios/scriptedModel.ts'
import { EXTRACTION, NOTES, startMeeting } from '../testing/startMeeting.tsx'
import { routed } from '../testing/routedModel.ts'

const PASTE = 'Coller une transcription'
const audio = { kind: 'audio' as const, paths: ['un', 'deux', 'trois'], label: 'reunion-x' }

test('each class of failure shows its own words and keeps the source', async () => {
  const { main, host, draft, type, press, shows } = await startMeeting()
  await type(PASTE, NOTES)
  const failures = {
    'not-authorized': 'traitement_eteint',
    'authorization-changed': 'autorisation_perimee',
    'redirect-refused': 'redirection_refusee',
    'not-the-model': 'audio_trop_lourd',
    'spend-limit': 'model_upstream_400:billing_hard_limit_reached',
    'quota-insufficient': 'model_upstream_401:insufficient_quota',
    'credit-exhausted': 'model_upstream_400:credit_balance_exhausted',
    'rate-limited': 'model_upstream_429:rate_limit_exceeded',
    'access-denied': 'model_upstream_403',
    'payment-required': 'model_upstream_402',
    'too-many-or-quota': 'model_upstream_429',
    'service-timeout': 'model_upstream_408',
    'service-error': 'model_upstream_503',
    unreachable: 'fetch failed: ECONNREFUSED',
    'no-answer': 'model_timeout',
    'budget-exceeded': 'model_truncated',
    'unusable-answer': 'extraction_unrepairable',
    'insecure-endpoint': 'point_de_terminaison_non_chiffre',
    'refused-unexplained': 'model_upstream_418',
    unknown: 'fetch failed: ECONNRESET',
  }
  for (const [kind, message] of Object.entries(failures)) {
    main.instead.extractReport = () => Promise.reject(new Error(message))
    await press(draft().failure ? 'Réessayer sur la même route' : 'Générer')
    await shows(textOf(`report.failure.${kind}.detail`, 'fr', { status: /\d+/.exec(message)?.[0] ?? '' }))
    expect(host.querySelector('[role=alert] h3')?.textContent).toBe(textOf(`report.failure.${kind}.title`, 'fr'))
    expect(host.textContent.includes('facturée quand même'), kind).toBe(/no-answer|unknown|service-/.test(kind))
    expect(draft().source).toEqual({ kind: 'text', text: NOTES })
  }
})

test('parts are read in turn, a silent one too, and the draft lands on its own site', async () => {
  const { main, store, site, other, draft, asked, press, shows } = await startMeeting()
  const second = Promise.withResolvers()
  const first = { text: 'Bonjour', segments: [{ text: 'Bonjour', speaker: 'A' }], duration: 600, operationId: 'op-1' }
  const answers = [first, second.promise, { text: 'Au revoir', duration: 100 }]
  main.instead.transcribe = () => answers.shift()
  const closedOn = (ref: string, day: string) =>
    anAction(ref, { description: `Trier ${ref}`, status: 'closed', closedAt: `${day}T09:00:00` })
  store.set((state) => {
    state.actions = [...state.actions, closedOn('A-002', '2026-09-02'), closedOn('A-003', '2026-09-04')]
  })
  store.updateReportDraft(site.id, { source: audio })
  await press('Générer')
  await shows('partie 2 / 3')
  await shows('Transcription par whisper-1 (openai)')
  await shows('Traitement par large (mistral)')
  await store.openSite(other.id)
  second.resolve({ text: '' })
  await expect.poll(() => main.stored(site.id)?.reportDraft?.phase).toBe('sheet')
  expect(asked('extractReport')).toMatchObject([
    [site.id, { transcript: '[A] Bonjour\nAu revoir', today: '2026-09-03' }],
  ])
  // What was done since the meeting was to be done at it.
  expect(asked('extractReport')[0]![1].openRegister).toMatchObject([{ ref: 'A-001' }, { ref: 'A-003' }])
  expect(draft().composition?.report).toMatchObject({
    reference: 'PAR-001',
    operationIds: ['op-1', 'op-report'],
    sources: [{ kind: 'audio', meta: '12 min' }],
  })
  expect(store.getState().reportDraft).toBeNull()
})

test.each([
  ['PAR-001', 'the tutorial', { sourceOpened: true, prepared: false, reviewed: false, pdfOpened: false }],
  ['', 'a site', undefined],
])('beside minutes without a number, the first report is "%s" in %s', async (reference, _, tutorial) => {
  const { store, site, draft, type, press } = await startMeeting()
  store.set((state) => {
    state.pieces = [aPiece('CR-01', { kind: 'report', file: '04-Reunion-transcription.txt' })]
  })
  store.updateReportDraft(site.id, { tutorial })
  await type(PASTE, NOTES)
  await press('Générer')
  await expect.poll(() => draft().composition?.report.reference).toBe(reference)
})

test('the same defect in two rooms is told apart in the draft', async () => {
  const { main, host, type, press, shows } = await startMeeting()
  const description = 'Peinture à reprendre'
  const defects = [{ description, location: 'Logement 12' }, { description, location: 'Logement 14' }, { description }]
  main.instead.extractReport = () => ({ ...EXTRACTION, defects })
  await type(PASTE, NOTES)
  await press('Générer')
  await shows('Réserves')
  const lines = [...host.querySelectorAll('.draft-noted > span')].map(({ textContent }) => textContent)
  expect(lines.filter((line) => line.endsWith(description))).toEqual([
    `Logement 12 — ${description}`,
    `Logement 14 — ${description}`,
    description,
  ])
})

test('a meeting without a word fails, and a file that is out of reach must be chosen again', async () => {
  const { main, store, site, draft, asked, press, shows } = await startMeeting()
  store.updateReportDraft(site.id, { source: audio })
  main.instead.transcribe = () => ({ text: '' })
  await press('Générer')
  await shows('La réponse était inutilisable')
  main.instead.transcribe = () => Promise.reject(new Error("EIO: i/o error, stat '/media/dictaphone/DM650001.WAV'"))
  await press('Générer')
  await shows('Ce n’est pas le modèle')
  expect(draft().source).toEqual(audio)
  main.instead.transcribe = () => Promise.reject(new Error('chemin_non_autorise'))
  await press('Générer')
  await shows('Ce n’est pas le modèle')
  await shows('choisissez-le à nouveau')
  expect([draft().source, asked('extractReport')]).toEqual([null, []])
})

test('after an interruption nothing more leaves, and what comes back is dropped', async () => {
  const { main, store, site, draft, asked, press, shows } = await startMeeting()
  const answer = Promise.withResolvers()
  main.instead.transcribe = () => answer.promise
  store.updateReportDraft(site.id, { source: audio })
  await press('Générer')
  await press('Interrompre')
  await shows('Vous avez interrompu')
  expect(asked('stopTranscribing')).toEqual([[site.id]])
  answer.reject(new Error('model_aborted'))
  await store.persistNow()
  expect([asked('transcribe').length, asked('extractReport').length]).toEqual([1, 0])
  // The model has done nothing wrong.
  expect(store.getState().settings.lastCall).toBeUndefined()
  expect(draft()).toMatchObject({ phase: 'source', source: audio, failure: null, transcription: null })
})

test('the sheet says where the model stopped reading', async () => {
  const { asked, type, press, shows } = await startMeeting()
  await type(PASTE, `${'bla '.repeat(29_997)}dernier mot et la suite`)
  await press('Générer')
  await shows('bla dernier mot » manque à ce brouillon')
  expect(asked('extractReport')[0]![1].transcript).toHaveLength(120_000)
})

test('no stray key or click puts a recording or a corrected draft out of reach', async () => {
  const { main, store, site, draft, button, type, press, shows } = await startMeeting()
  const { getScreen } = await import('../shell/openScreen.ts')
  store.updateReportDraft(site.id, { source: audio, recorded: { ...audio, seconds: 1500 } })
  await type(PASTE, 'x'.repeat(20))
  expect(draft().source).toEqual(audio)
  await type(PASTE, 'x'.repeat(21))
  expect(draft().source?.kind).toBe('text')
  await press('Utiliser cet enregistrement')
  expect(draft().source).toEqual(audio)
  await press('Générer')
  await type('Synthèse', 'Corrigée à la main')
  await press('Revenir')

  main.instead.extractReport = () => ({ ...EXTRACTION, summary: 'Une autre' })
  for (const name of ['Annuler', 'Générer']) {
    await press(name)
    expect(getScreen().question?.text).toContain('vos corrections')
    getScreen().question!.answer(false)
  }
  await type('Date de la réunion', '03/09/0026')
  await shows('La date de la réunion est obligatoire.')
  expect(button('Générer')?.disabled).toBe(true)
  await type('Date de la réunion', '04/09/2026')
  await press('Reprendre le brouillon')
  await shows('Corrigée à la main')
  expect(draft().composition?.report.date).toBe('2026-09-04')
})

test.each([
  ['transcribe', undefined],
  ['extractReport', false],
] as const)(
  'a refusal to %s counts as the last call of the model in service only where it is its own',
  async (name, ok) => {
    const { main, store, site, draft, press } = await startMeeting()
    const { setSettings } = await import('../store/settings/saveSettings.ts')
    const { routing } = store.getState().settings
    main.base.putDoc('settings', 'app', null, {
      routing: routed('mistral', 'large', 'active', 'worksheet', structuredClone(routing)),
    })
    await setSettings({})
    main.instead[name] = () => Promise.reject(new Error('model_timeout'))
    store.updateReportDraft(site.id, { source: audio })
    await press('Générer')
    await expect.poll(() => draft().failure).toBe('model_timeout')
    const { lastCall } = store.getState().settings
    expect([lastCall?.ok, lastCall?.reason]).toEqual([ok, ok === false ? 'le modèle a dépassé le délai' : undefined])
  },
)

test('the example keeps its made-up firm and coordinator when a model is connected for it', async () => {
  const { store, type, press } = await startMeeting()
  const { setSettings } = await import('../store/settings/saveSettings.ts')
  await store.newTutorial()
  const { firm } = store.getState()
  await setSettings({})
  expect(store.getState().firm).toEqual(firm)
  await type(PASTE, NOTES)
  await press('Générer')
  await expect.poll(() => store.getState().reportDraft?.phase).toBe('sheet')
  expect(store.getState().reportDraft?.composition?.report.signatory?.name).toBe(firm.members[0]!.name)
})

test('people who are called by their first names come out under their firms', async () => {
  const { main, store, draft, type, press, shows } = await startMeeting()
  const person = (id: string, company: string, contact: string) => aStakeholder('TCE', { id, company, contact })
  store.set((state) => {
    state.site = { ...state.site, client: 'Ville de Brest' }
    state.stakeholders = [
      person('plumber', 'Vernier Plomberie', 'Didier Vernier'),
      person('shell', 'Kerbrat', 'Thibault Kerbrat'),
      person('roof', 'Armor Étanchéité', 'Thibault Roy'),
    ]
  })
  main.instead.extractReport = (_: string, input: Parameters<typeof buildExtractionUserMessage>[0]) => {
    const request = buildExtractionUserMessage(input)
    expect(request).toContain('"today":"2026-09-03","day":"Thursday, 3 September"')
    expect(request).toContain('"Ville de Brest"')
    expect(request).toMatch(/{"ref":"A-001","description":".*?","owner":"[^"]/)
    return repairExtraction(scriptedAnswer('ExtractionCompteRendu', request), input.openRegister)
  }
  await type(
    PASTE,
    'Didier : je pose le ballon pour le 24 septembre.\nThibault : je transmets les plans pour le 25 septembre.',
  )
  await press('Générer')
  await shows('Didier Vernier (Vernier Plomberie)')
  expect(draft().composition?.newActions.map(({ owner }) => owner)).toEqual(['Vernier Plomberie', 'Thibault'])
  await shows('Qui est « Thibault » ?')
  await press('Diffuser')
  await expect
    .poll(() =>
      store
        .getState()
        .actions.slice(1)
        .map(({ stakeholderId }) => stakeholderId),
    )
    .toEqual(['plumber', undefined])
  expect(store.getState().stakeholders).toHaveLength(3)
})

test('each step takes the keyboard over from the one before', async () => {
  const { main, type, press } = await startMeeting()
  const isAt = (text: string) => expect.poll(() => document.activeElement?.textContent).toContain(text)
  await isAt('Démarrer')
  await type(PASTE, NOTES)
  const written = Promise.withResolvers()
  main.instead.extractReport = () => written.promise
  await press('Générer')
  await isAt('Interrompre')
  written.resolve(EXTRACTION)
  await isAt('Donner les noms')
  await press('Revenir')
  await isAt('Générer le compte-rendu')
  await press('Reprendre le brouillon')
  await press('Diffuser')
  await isAt('Fermer')
})
