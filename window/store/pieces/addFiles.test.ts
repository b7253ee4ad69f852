/*
 * Sends files through `addFiles` and checks the pieces, commitments and toasts that the store then
 * holds. Most tests read a file the way a folder pass does and find its piece again by path. What
 * a model would have found in it is put in by hand with `addReading` and `applyJudged`, which need
 * the piece or the revision that the first read gave. A second read of the same path then shows
 * what is kept and what starts over.
 */
import { expect, test, vi } from 'vitest'
import { beginWithParc, PARC } from '../../testing/openSites.ts'
import { dossierFile, revisionOf } from '../../../core/fileRevision.ts'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import { aFile, aScan } from '../../testing/sampleFiles.ts'
import { localMoment } from '../interfaceDates.ts'
import { fingerprint } from '../../../core/fingerprint.ts'
import { setLanguage } from '../interfaceLanguage.ts'
import { getState, set } from '../state.ts'
import { addCommitments } from './keepCommitments.ts'
import { addFiles } from './addFiles.ts'
import { applyJudged } from './applyJudgments.ts'
import { addReading } from './scannedPieces.ts'

const NOTE = aFile('visite_du 14.txt')
const SCAN = aScan('photo.jpg')

beginWithParc()

const read = (...files: IndexedFile[]) => addFiles(files, 'indexing', 'parc')
/**
 * Looks the piece up anew on each call, because a changed file gets a new piece object and an
 * earlier reference would show the old state.
 */
const pieceOf = (file: IndexedFile) => getState().pieces.find(({ href }) => href === file.path)!

test('a file becomes a piece of its site', () => {
  // 2,411,725 bytes divided by 1,048,576 is 2.30, hence the "2,3 Mo" expected below.
  const [note, scan] = read(NOTE, { ...SCAN, size: 2_411_725 })
  expect(note).toMatchObject({
    id: `pc-parc-nt-01-${fingerprint(NOTE.path)}`,
    title: 'visite du 14',
    date: localMoment(NOTE.date),
    meta: '1 page · 2 Ko · indexée · dossier du chantier',
    text: NOTE.text,
    revision: revisionOf(NOTE),
  })
  expect(scan).toMatchObject({
    ref: 'PH-01',
    meta: '1 photo · 2,3 Mo · à lire · dossier du chantier',
    text: 'Photo arrivée le 15/07/2026 — photo.jpg (2,3 Mo). Le contenu sera lu par la reconnaissance de texte (image ou scan).',
    inProgress: true,
  })
  // `gare` is not the open site, so `addFiles` answers an empty list before it writes anything.
  expect(addFiles([NOTE], 'indexing', 'gare')).toEqual([])
  // Piece ids end in this hash of the path. Another hash function would give the same file another
  // id, so one value is pinned.
  expect(fingerprint('abc')).toBe('3772q3')
})

test('a folder that is read again changes no record, also after it has moved and in another language', () => {
  read(NOTE, SCAN)
  addReading(pieceOf(SCAN).id, { readable: true, text: 'Fissure', nature: 'photo', model: 'm', pages: 1 })
  applyJudged({ siteId: 'parc', path: NOTE.path, revision: revisionOf(NOTE), patch: { kind: 'pv' } })
  addCommitments(pieceOf(NOTE).id, [{ description: 'Reprendre', owner: 'Rozec', disposition: 'new-action' }])
  const { pieces } = getState()

  // Language and day both go into the text of a fresh scan piece, so a piece that was needlessly
  // rebuilt would now differ.
  setLanguage('en')
  set((state) => void (state.today = '2026-07-16'))
  read(NOTE, SCAN)
  // `toBe` asks for the very same array: even an equal copy would count as a change.
  expect(getState().pieces).toBe(pieces)

  // The folder's new place is written into the paths, not into the revisions.
  const moved = (file: { path: string }) => file.path.replace('/chantiers/', '/archives/')
  set((state) => {
    state.pieces = state.pieces.map((piece) => ({ ...piece, href: moved({ path: piece.href! }) }))
  })
  // The stored paths were moved by hand above, so each file still meets its piece. Only text and
  // kind are compared, since the pieces themselves are new objects by now.
  read({ ...NOTE, path: moved(NOTE) }, { ...SCAN, path: moved(SCAN) })
  expect(getState().pieces.map(({ text, kind }) => [text, kind])).toEqual(pieces.map(({ text, kind }) => [text, kind]))
})

// Each row gives a name, the file as first read, what differs at the second read, and what the
// piece must then show. The judged kind is `pv`, so `pv` means that the judgment was kept and
// `note` that it was dropped.
test.each<[string, IndexedFile, Partial<IndexedFile>, Partial<Piece>]>([
  ['a scan replaced under its name is read again', SCAN, { size: 4096 }, { inProgress: true }],
  [
    'a file that cannot be read just now keeps its text',
    NOTE,
    { size: 9, text: '', toRead: true, error: 'EBUSY' },
    { kind: 'pv' },
  ],
  ['a text that changed is judged anew, and its promises stay', NOTE, { text: 'Tout autre chose.' }, { kind: 'note' }],
  [
    'a text that was only saved again keeps what was found in it',
    NOTE,
    { date: '2026-07-15T09:00:00' },
    { kind: 'pv' },
  ],
])('%s', (_, file, change, expected) => {
  read(file)
  const { id, ref } = pieceOf(file)
  addReading(id, { readable: true, text: file.text || 'Fissure', nature: 'photo', model: 'm', pages: 1 })
  const commitments = [{ description: 'Reprendre', owner: 'Rozec', disposition: 'new-action' as const }]
  // The judgment carries the revision of the file as first read, before `change` is applied.
  applyJudged({ siteId: 'parc', path: file.path, revision: revisionOf(file), patch: { kind: 'pv', commitments } })

  read({ ...file, ...change })
  expect(pieceOf(file)).toMatchObject({ id, ref, ...expected })
  // What was promised in the earlier text was said then.
  const kept = expected.kind === 'pv' ? commitments : commitments.map((one) => ({ ...one, saidAt: file.date }))
  expect(pieceOf(file).commitments).toEqual(kept)
})

test('one call takes 2,000 files, and says how many it left', () => {
  const files = Array.from({ length: 2500 }, (_, at) => aFile(`${at}.txt`))
  expect(addFiles(files, 'drop')).toHaveLength(2000)
  // References are numbered within one batch too. The set reaches 2,000 only if no two pieces
  // share one.
  expect(new Set(getState().pieces.map(({ ref }) => ref)).size).toBe(2000)
  expect(getState().toasts[0]?.detail).toMatch(/^500 fichiers/)
})

test('nobody joins the site for having written', () => {
  read(aFile('1.eml', { kind: 'email', author: 'Promo Outillage <promo@outils.example>' }))
  expect(getState().stakeholders).toEqual([])
})

test('a piece shows the clock’s time, and no date that cannot have been', ({ onTestFinished }) => {
  vi.stubEnv('TZ', 'Europe/Paris')
  onTestFinished(() => void vi.unstubAllEnvs())
  const [night, future] = read(
    aFile('a.eml', { date: '2026-01-14T23:30:07' }),
    aFile('b.txt', { date: '3609-01-01T00:00:00' }),
  )
  // Paris is one hour ahead of UTC in January, so 23:30:07 on the 14th becomes 00:30:07 on the
  // 15th.
  expect(night?.date).toBe('2026-01-15T00:30:07')
  // From a folder, the impossible date becomes empty and the piece sorts last; a dropped file gets
  // a real day instead.
  expect(getState().pieces.at(-1)).toMatchObject({ id: future?.id, date: '' })
  const [dropped] = addFiles([aFile('c.txt', { date: '3609-01-01T00:00:00' })], 'drop')
  expect(dropped?.date).toMatch(/^2026-07-15T/)
})

test('a mail is held by the date of its file, also when that alone has changed', () => {
  const mail = aFile('pose.eml', { kind: 'email', date: '2026-03-02T09:00:00' })
  // Only `modified` differs in the second round; the mail's own date, text and size stay, and the
  // piece must still take the new file date.
  for (const modified of ['2026-07-10T08:00:00', '2026-07-14T17:30:00']) {
    read({ ...mail, modified })
    expect(dossierFile(pieceOf(mail))).toEqual({ path: mail.path, date: modified, size: mail.size })
  }
})

test('on a tutorial site no file is said to be too heavy', () => {
  set((state) => void (state.catalog = [{ ...PARC, tutorial: true }]), false)
  expect(read(aFile('maquette.pdf', { text: '', error: 'fichier_trop_lourd' }))).toHaveLength(1)
  expect(getState().toasts).toEqual([])
})
