/*
 * Checks that what the user has answered about a piece outlives changes to its file. Each test
 * adds files as a folder reading would, tells filesLeft that some have gone, with or without a new
 * place, and compares the pieces before and after. Several then add the files again from where
 * they lie, as the main part also reports them there, and expect no second piece or action.
 */
import { expect, test } from 'vitest'
import { beginWithParc } from '../../testing/openSites.ts'
import { revisionOf } from '../../../core/fileRevision.ts'
import type { IndexedFile, RegisterDates } from '../../../core/intakeRecords.ts'
import { aFile, aRow, aWorkbook } from '../../testing/sampleFiles.ts'
import { context } from '../siteContext.ts'
import { getState } from '../state.ts'
import { addCommitments } from './keepCommitments.ts'
import { addFiles } from './addFiles.ts'
import { applyJudged } from './applyJudgments.ts'
import { indexingDone } from './afterFolderReading.ts'
import { filesLeft } from './followMovedFiles.ts'

/**
 * "processed" plays the user's answer, the part that must not get lost.
 */
const PROMISE = { description: 'Reprendre', owner: 'Rozec', disposition: 'new-action' as const, processed: true }
const NOTE = aFile('visite_du 14.txt')

beginWithParc()

/**
 * With "to" the file has moved, without it the file is gone; the key is then left out altogether.
 */
const left = (path: string, to?: string) => ({ siteId: 'parc', path, ...(to && { to }) })
/**
 * A function, because a write may put a new array into the state.
 */
const pieces = () => getState().pieces

test('a piece follows its file with the user’s answers, and the next pass finds nothing new', () => {
  const [piece] = addFiles([NOTE], 'indexing')
  addCommitments(piece!.id, [PROMISE])
  // Taken after the commitments are added, so the comparison below covers them as well.
  const before = pieces()[0]!
  const now: IndexedFile = { ...NOTE, name: 'Lot 2 - visite.txt', path: '/chantiers/Parc/Visites/Lot 2 - visite.txt' }
  filesLeft([left(NOTE.path, now.path)])
  // The hyphen turns into a space between the two that were there, hence three in the title.
  const after = { href: now.path, revision: revisionOf(now), file: now.name, title: 'Lot 2   visite' }
  // Beyond these four fields nothing may differ, neither the id nor the reference nor the answers.
  expect(pieces()).toEqual([{ ...before, ...after }])
  const moved = pieces()
  addFiles([now], 'indexing')
  indexingDone(1, [now.path])
  // toBe asks for the very same array: reading the moved file again must not even rewrite the
  // pieces.
  expect(pieces()).toBe(moved)
})

test('a mail that the user files by hand is about the site, whatever a model has said', () => {
  const file = (path: string) => aFile('message.eml', { kind: 'email', path: `/chantiers/Parc/${path}/message.eml` })
  const [mail, filed] = [file('Emails/Vos papiers'), file('Courriers/Vos papiers')]
  addFiles([mail], 'indexing')
  // So low a score keeps the mail out of the site's context, as the next line makes sure before
  // the move.
  applyJudged({ siteId: 'parc', path: mail.path, revision: revisionOf(mail), patch: { aboutSite: 0.02 } })
  expect(context(getState()).pieces).toEqual([])
  filesLeft([left(mail.path, filed.path)])
  expect(context(getState()).pieces).toHaveLength(1)
})

test('a workbook that is moved is not asked about again, nor its lines taken for others', () => {
  // 04/03 may be 4 March or 3 April. This list is held back until that is settled, so "Peindre"
  // becomes no action, and the open question must survive the move.
  const dates: RegisterDates = { kind: 'undecidable', reason: 'ambiguous', samples: ['04/03/2026'] }
  const workbook = aWorkbook('Suivi.xlsx', [aRow('Poser la porte')])
  const held = aWorkbook('Autre.xlsx', [aRow('Peindre', { deadlineCell: '04/03/2026' })], { list: { dates } })
  addFiles([workbook, held], 'indexing')
  const inFolder = (file: IndexedFile) => ({ ...file, path: `/chantiers/Parc/Suivis/${file.name}` })
  filesLeft([workbook, held].map((file) => left(file.path, inFolder(file).path)))
  const { journal } = getState()
  // The same workbooks now arrive as new files in their new place. Taken for others, they would
  // add a second action beside A-001 or ask about the dates again.
  addFiles([workbook, held].map(inFolder), 'local-folder')
  const { actions, folderLists } = getState()
  expect(actions).toMatchObject([{ ref: 'A-001' }])
  expect(folderLists).toMatchObject([
    { files: [{ path: inFolder(held).path }], dates },
    { files: [{ path: inFolder(workbook).path }], lines: [{ action: 'A-001' }] },
  ])
  expect(getState().journal.length - journal.length).toBeLessThanOrEqual(1)
})

test('a deleted file takes its piece along, and brings it back with its answers when the deletion is undone', () => {
  const mail = aFile('porte.eml', { kind: 'email', author: 'Léa <lea@rozec.example>', subject: 'Porte' })
  const [piece] = addFiles([mail, NOTE], 'indexing')
  addCommitments(piece!.id, [PROMISE])
  const before = pieces()
  // No new place is given, so this is a deletion.
  filesLeft([left(mail.path)])
  expect(pieces().map(({ ref }) => ref)).toEqual(['NT-01'])
  expect(getState().journal[0]).toMatchObject({ title: '1 pièce retirée — fichier disparu', detail: 'porte.eml' })

  // The deleted mail's reference is free again and goes to the next mail.
  const [another] = addFiles([aFile('autre.eml', { kind: 'email' })], 'local-folder')
  expect(another?.ref).toBe('EM-01')
  addFiles([mail], 'local-folder')
  const back = pieces().find(({ href }) => href === mail.path)
  // Id and commitments are the old ones; only the reference is new, as EM-01 now belongs to the
  // other mail.
  expect(back).toEqual({ ...before.find(({ id }) => id === piece!.id), ref: 'EM-02' })
})

test('of a mail that lies there twice, the copy that stays keeps the answers to the one that goes', () => {
  const letter = {
    kind: 'email',
    author: 'Léa <lea@rozec.example>',
    subject: 'Porte',
    date: '2026-07-14T08:00:00',
  } as const
  // The two copies differ in name and path but share sender, subject and date.
  const dragged = aFile('porte.eml', letter)
  const fetched = aFile('message.eml', {
    ...letter,
    path: '/chantiers/Parc/Emails/2026-07-14 Porte 3f9a1c/message.eml',
  })
  // The same promise with no answer yet, and "ramp" is made from it, so it has none either.
  const { processed: _, ...door } = PROMISE
  const ramp = { ...door, description: 'Livrer la rampe' }
  const [one, other] = [dragged, fetched].map((file) => addFiles([file], 'indexing')[0]!)
  addCommitments(one!.id, [PROMISE, ramp])
  addCommitments(other!.id, [{ ...ramp, processed: false }, door])
  filesLeft([left(dragged.path)])
  // The door takes over the answer of the copy that goes. The ramp keeps its own false, since that
  // copy had no answer for it, and the order stays that of the remaining piece: promises are
  // matched by content, not by position.
  expect(pieces()[0]).toMatchObject({ id: other!.id, commitments: [{ ...ramp, processed: false }, PROMISE] })
})
