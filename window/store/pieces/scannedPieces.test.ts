import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry } from '../../../bridge/bridgeRecords.ts'
import type { PieceReading } from '../../../core/intakeRecords.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'
import { emptyRouting } from '../../../core/models/treatments.ts'
import { aFile, aScan } from '../../testing/sampleFiles.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { settled, startedStore } from '../../testing/freshStore.ts'

let main: MainPart
let gare: CatalogEntry
let store: Awaited<ReturnType<typeof open>>

const open = () =>
  startedStore(
    () => import('./addFiles.ts'),
    () => import('../interfaceLanguage.ts'),
  )

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  const parc = main.addSite('Parc')
  store = await open()
  await store.openSite(parc.id)
})
afterEach(() => main.stop())

const READING: PieceReading = {
  ...{ readable: true, text: 'Fissure en A-012, à reprendre par Rozec sous huit jours.', nature: 'photo' },
  ...{ date: '2026-03-04', model: 'vision', pages: 2 },
}
const FOUND: Commitment[] = ['Rozec', 'ROZEC'].map((owner, at) => ({
  ...{ owner, description: `Reprendre la fissure ${at}`, disposition: 'new-action' },
}))
const piece = () => store.getState().pieces[0]!

/** The main part answers when the test says so. */
function readLater() {
  const answer = Promise.withResolvers<PieceReading | null>()
  main.instead.readPiece = () => answer.promise
  return answer
}

function allowCommitments(): void {
  const routing = emptyRouting()
  Object.assign(routing.assignments.commitment_extraction, { state: 'active' })
  store.set((state) => void (state.settings = { ...state.settings, routing }), false)
}

test('a scan is read, then judged, then searched for commitments', async () => {
  allowCommitments()
  main.instead.readPiece = () => ({ ...READING, kindPending: true })
  main.instead.judgeKind = (): PieceKind => 'pv'
  main.instead.extractCommitments = () => FOUND
  store.addFiles([aScan('photo.jpg')], 'local-folder')
  await settled()
  expect(piece()).toMatchObject({
    kind: 'pv',
    inProgress: false,
    date: '2026-03-04T08:00:00',
    meta: '1 photo · 2 Ko · dossier du chantier · lue par vision · 2 pages · 2 engagements',
    refs: ['A-012'],
  })
  expect(store.getState()).toMatchObject({ kindPending: [], stakeholders: [] })
  expect(store.getState().journal.map(({ title }) => title)).toEqual([
    'PH-01 — 2 engagements détectés',
    'PH-01 lue par le modèle',
  ])
})

test('a reading belongs to the site and to the file that it was asked for', async () => {
  const first = readLater()
  store.addFiles([aScan('photo.jpg')], 'local-folder')
  const second = readLater()
  store.addFiles([aScan('photo.jpg', { size: 4096 })], 'local-folder')
  first.resolve(READING)
  await settled()
  expect(piece().inProgress).toBe(true)

  await store.openSite(gare.id)
  second.resolve(READING)
  await settled()
  expect(store.getState()).toMatchObject({ pieces: [], journal: [] })
})

test.each([
  ['fichier_trop_lourd', 'not read', false, / \(limite 60 Mo\) — ouvrez-la depuis le dossier\.$/],
  ['pdf_password', 'unreadable', false, /n’a pas pu être ouvert \(protégé par un mot de passe\)/],
  ['HEIC damaged', 'unreadable', false, /n’a pas pu être ouvert \(contenu inattendu ou endommagé\)/],
  ["ENOENT: no such file or directory, stat '/mnt/Parc/photo.jpg'", 'to read', true, /texte \(image ou scan\)\.$/],
  ['app_closing', 'to read', true, /texte \(image ou scan\)\.$/],
  ['bridge_closed', 'to read', true, /texte \(image ou scan\)\.$/],
  ['database or disk is full', 'to read', true, /texte \(image ou scan\)\.$/],
] as const)('when a reading fails with %s, the piece is %s', async (reason, state, inProgress, text) => {
  main.instead.readPiece = () => Promise.reject(new Error(reason))
  store.addFiles([aScan('photo.jpg')], 'local-folder')
  await settled()
  const words = { 'not read': 'non lue', unreadable: 'illisible', 'to read': 'à lire' }[state]
  expect(piece()).toMatchObject({ inProgress, meta: expect.stringContaining(` · ${words} · `) })
  expect(piece().text).toMatch(text)
})

test('a photo without a text is read once, over a restart too, until its file changes or a model can look at it', async () => {
  const asked = () => main.asked.filter(({ name }) => name === 'readPiece').length
  const pass = async (file = aScan('photo.jpg')) => {
    store.addFiles([file], 'indexing')
    await settled()
    return asked()
  }
  main.instead.readPiece = () => null
  await pass()
  const meta = '1 photo · 2 Ko · aucun texte trouvé · dossier du chantier'
  await expect.poll(() => piece()).toMatchObject({ inProgress: true, meta })
  expect(piece().text).not.toContain('sera lu')
  expect(await pass()).toBe(1)
  await store.persistNow()
  store = await open()
  expect(await pass()).toBe(1)
  expect(await pass(aScan('photo.jpg', { size: 4096 }))).toBe(2)
  await expect.poll(() => piece().meta).toContain('4 Ko · aucun texte')

  const routing = emptyRouting()
  Object.assign(routing.assignments.document_reading, { state: 'active' })
  store.set((state) => void (state.settings = { ...state.settings, routing }), false)
  main.instead.readPiece = () => READING
  expect(await pass(aScan('photo.jpg', { size: 4096 }))).toBe(3)
  expect(piece().meta).toBe('1 photo · 4 Ko · dossier du chantier · lue par vision · 2 pages')
})

test.each([
  ['P1an de réservations', 'Plan RDC indice C\n\nP1an de réservations'],
  ['Plan RDC\nindice C, réservations', 'Plan RDC\nindice C, réservations'],
  [null, 'Plan RDC indice C'],
])('a PDF with a short text whose pages are read as %j keeps its own words', async (read, text) => {
  main.instead.readPiece = () => read && { ...READING, text: read }
  store.addFiles([aScan('plan.pdf', { kind: 'plan', text: 'Plan RDC indice C' })], 'local-folder')
  await expect.poll(() => piece()).toMatchObject({ text, inProgress: false })
})

test.each([
  [2, '2 pages · 2 Ko · dossier du chantier · lue par vision'],
  [12, '12 pages · 2 Ko · dossier du chantier · lue par vision · 2 pages'],
])('a scan of %i pages, two of them read, tells no count twice', async (pages, meta) => {
  main.instead.readPiece = () => READING
  store.addFiles([aScan('plan.pdf', { kind: 'plan', pages })], 'local-folder')
  await expect.poll(() => piece().inProgress).toBe(false)
  expect(piece().meta).toBe(meta)
})

test('the kind of a scan waits for a model that can judge it', async () => {
  const { retryPendingKinds } = await import('./applyJudgments.ts')
  main.instead.readPiece = () => ({ ...READING, kindPending: true })
  main.instead.judgeKind = (): PieceKind => 'pv'
  store.addFiles([aScan('photo.jpg')], 'local-folder')
  await settled()
  expect(main.asked.some(({ name }) => name === 'judgeKind')).toBe(false)
  expect(store.getState().kindPending).toEqual([piece().id])
  allowCommitments()
  retryPendingKinds()
  await settled()
  expect(store.getState()).toMatchObject({ kindPending: [], pieces: [{ kind: 'pv' }] })
})

test('commitments are asked for only where a model may look for them, and once', async () => {
  const asked = () => main.asked.filter(({ name }) => name === 'extractCommitments').length
  main.instead.extractCommitments = () => []
  // A pass over the folder leaves old pieces alone.
  const date = `${store.getState().today}T00:00:00`
  const files = [aFile('note.txt', { date }), aFile('court.txt', { date, text: 'x'.repeat(39) })]
  store.addFiles(files, 'local-folder')
  await settled()
  expect([asked(), piece().commitments]).toEqual([0, undefined])

  allowCommitments()
  for (let pass = 0; pass < 2; pass++) {
    store.addFiles(files, 'indexing')
    await settled()
  }
  expect(asked()).toBe(1)
})

test('a scan that takes its reader too long says so, and is read at the next chance', async () => {
  main.instead.readPiece = () => Promise.reject(new Error('reading_timeout'))
  store.addFiles([aScan('plan.jpg')], 'local-folder')
  await expect.poll(() => piece().meta).toContain('illisible')
  main.instead.readPiece = () => READING
  store.addFiles([aScan('plan.jpg')], 'indexing')
  await expect.poll(() => piece().text).toBe(READING.text)
})
