/*
 * Plays whole folder passes: `state.indexing` is set by hand, files are read, and `indexingDone`
 * closes the pass. The tests then look at which pieces are left, what the journal says and which
 * toasts show. The order matters, because `addFiles` counts into `state.indexing` only while it is
 * set.
 */
import { expect, test } from 'vitest'
import { beginWithParc } from '../../testing/openSites.ts'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import { aFile, aRow, aWorkbook } from '../../testing/sampleFiles.ts'
import { getState, set } from '../state.ts'
import { toast } from '../showNotices.ts'
import { addFiles } from './addFiles.ts'
import { indexingDone } from './afterFolderReading.ts'

const NOTE = aFile('visite_du 14.txt')

beginWithParc()

const read = (...files: IndexedFile[]) => addFiles(files, 'indexing', 'parc')

const lastEntry = () => getState().journal[0]

test('pieces whose files are gone leave the dossier at the end of a pass, and no others', () => {
  const files = Array.from({ length: 12 }, (_, at) => aFile(`note ${at}.txt`))
  const unread = aFile('Plans/coupe.txt')
  // This path begins with the letters of `/chantiers/Parc` but lies in a sibling folder, so a bare
  // prefix comparison would remove it.
  const outside = aFile('ailleurs.txt', { path: '/chantiers/Parc 2/ailleurs.txt' })
  read(...files, outside, unread)
  // Set only after the first 14 files are in, so that `nouvelle.txt` alone counts as added. Of the
  // twelve notes two are listed again, which leaves 10 removed.
  set((state) => void (state.indexing = { rank: 0, total: 3, added: 0, imported: 0 }), false)
  read(files[0]!, aFile('nouvelle.txt'))
  indexingDone(
    3,
    ['note 0.txt', 'note 1.txt', 'nouvelle.txt'].map((name) => aFile(name).path),
    ['/chantiers/Parc/Plans'],
  )
  const left = getState().pieces.map(({ file }) => file)
  expect(left.toSorted()).toEqual(['Plans/coupe.txt', 'ailleurs.txt', 'note 0.txt', 'note 1.txt', 'nouvelle.txt'])
  expect(lastEntry()).toMatchObject({
    title: 'Dossier relu — 3 fichiers',
    detail: '1 nouvelle pièce · 10 retirées (fichier disparu) · chantiers/Parc',
  })
})

test('the registers of a folder are said once, in place of its opening', () => {
  toast('Chantier ouvert', 'PAR — Parc · lecture du dossier…', 'ok')
  set((state) => void (state.indexing = { rank: 0, total: 2, added: 0, imported: 0 }), false)
  read(aWorkbook('réserves.xlsx', [aRow('Trier'), aRow('Peindre')]))
  read(aWorkbook('suivi.xlsx', [aRow('Poser la porte')]))
  // While the pass runs, `addFiles` adds up the imported rows and keeps silent: 2 and 1 make the 3
  // that is said at the end.
  expect(getState().toasts).toMatchObject([{ title: 'Chantier ouvert' }])
  indexingDone(2, ['réserves.xlsx', 'suivi.xlsx'])
  expect(getState().toasts).toMatchObject([{ detail: '3 actions lues dans les classeurs du dossier.' }])
})

test('a folder that answers empty costs no piece', () => {
  read(NOTE)
  // The note is not listed, yet it stays: no files and no paths at all are not taken as proof that
  // everything was deleted.
  indexingDone(0, [])
  expect(getState()).toMatchObject({ pieces: [{ href: NOTE.path }], indexing: null, lastIndexing: expect.any(String) })
  expect(lastEntry()?.title).toBe('Dossier du chantier vu vide')
})
