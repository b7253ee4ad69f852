/*
 * Checks how incoming mails are tied to reminders that were sent. The first test builds the
 * reminder and its letter directly in the state and lets a row of mails compete for it. The second
 * goes the whole way, from stakeholder and action through a drafted and sent letter to the
 * answers, and looks at which mails a later worksheet cites.
 */
import { expect, test } from 'vitest'
import { beginWithParc } from '../../testing/openSites.ts'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { aFile } from '../../testing/sampleFiles.ts'
import { normalizedSubject } from './answeredReminders.ts'
import { getState, set } from '../state.ts'
import { addFiles } from './addFiles.ts'
import { filesLeft } from './followMovedFiles.ts'
import { addAction } from '../register/changeActions.ts'
import { addStakeholder } from '../register/changeStakeholders.ts'
import { updateSite } from '../site/updateSiteSheet.ts'
import { ask } from '../worksheets/askQuestion.ts'
import { sendReminder } from '../mail/sendReminder.ts'

beginWithParc()

const read = (...files: IndexedFile[]) => addFiles(files, 'indexing', 'parc')

test('an answer is a mail from the firm that the letter went to; it marks the reminder once', () => {
  const title = 'Point A-001'
  const letter = { kind: 'reminder' as const, to: 'lea@rozec.example', toName: 'Léa', company: 'Rozec', subject: title }
  const sent = {
    ...letter,
    id: 'p',
    status: 'sent' as const,
    sentAt: '2026-07-10T09:00:00',
    body: '',
    refs: [],
    cites: [],
  }
  const reminder: Piece = {
    ...{ id: 'rl', siteId: 'parc', kind: 'reminder', ref: 'RL-01', title, date: sent.sentAt, meta: 'à Léa', text: '' },
    refs: [],
  }
  // Both halves are needed: the piece is what gets marked, but the address that the letter went to
  // stands only in the worksheet's proposal. They are matched by the title, which must equal the
  // letter's subject.
  set((state) => {
    state.pieces = [reminder]
    state.worksheets = [{ proposals: [sent] } as unknown as Worksheet]
  })
  // `RE:` and `Tr :` are dropped, the double space shrinks and case is ignored, so this subject
  // compares as `point a-001`, like the reminder's title.
  const from = (author: string, date: string, more: Partial<IndexedFile> = {}) =>
    aFile(`${date}.eml`, { kind: 'email', subject: 'RE: Tr : point  a-001', date: `${date}T08:00:00`, author, ...more })
  // One mail for each rule, in order: older than the reminder, two from other hosts, an automatic
  // notice, then a colleague at the same host, who counts. Léa's mail of the 14th comes too late,
  // since the reminder is already marked.
  read(
    from('Léa <lea@rozec.example>', '2026-07-09'),
    from('Jeanne <jeanne@morel.example>', '2026-07-10'),
    from('Ville de Brest <mairie@brest.example>', '2026-07-11'),
    from('Léa <lea@rozec.example>', '2026-07-12', { automatic: true }),
    from('Moussa <moussa@rozec.example>', '2026-07-13', { subject: '[EXTERNE] RE: Point A-001' }),
    from('Léa <lea@rozec.example>', '2026-07-14'),
  )
  expect(getState().pieces.find(({ id }) => id === 'rl')?.meta).toBe('à Léa · réponse reçue 13/07')
  expect(getState().journal.map(({ title: told }) => told)).toEqual(['Réponse reçue à RL-01'])
  // `Retard` begins with the letters of `re`, but a prefix goes only when a colon follows it.
  expect(normalizedSubject('Retard : lot 3')).toBe('retard : lot 3')
})

test('an answer speaks for the site that its reminder left from, whatever the codes are by now and wherever it is filed', () => {
  addStakeholder({ company: 'Rozec', contact: 'Léa', email: 'lea@rozec.example', tradeCode: 'GO' })
  // The deadline has passed, so that the question about reminders has a letter to draft.
  addAction({ description: 'Remettre le DOE', owner: 'Rozec', tradeCode: 'GO', deadline: '2026-07-06' })
  const { id, proposals } = ask('Relances', 'question', 'reminders')!
  const letter = proposals.find(({ kind }) => kind === 'reminder')
  if (letter?.kind !== 'reminder') throw new Error('No letter was drafted')
  sendReminder(id, letter.id, letter)
  // The code changes after the letter has left, while `ours` still quotes the subject as it was
  // sent.
  updateSite({ code: 'GS', name: 'Gare Sud' })

  const answer = (folder: string, subject: string, text: string) => {
    const path = `/chantiers/Parc/${folder}/message.eml`
    return { ...aFile('message.eml', { kind: 'email', author: 'lea@rozec.example', text }), path, subject }
  }
  const ours = answer('Emails/a', `RE: ${letter.subject}`, 'Le DOE part ce soir (A-001).')
  // Names A-001 as well, but under the code HN, so its "finie" must not be cited for this site's
  // own A-001.
  const theirs = answer('Emails/b', 'RE: HN — Relance A-001 : Poser les portes', 'C’est fait, la A-001 est finie.')
  const filed = { ...theirs, path: '/chantiers/Parc/Lot 5/message.eml' }
  // Asks afresh each time, so the excerpts reflect the mails in the dossier at that moment.
  const cited = () => ask('Prépare la réunion', 'question', 'prepare')!.citations.flatMap(({ excerpts }) => excerpts)
  read(theirs)
  expect(cited()).toEqual([])
  read(ours)
  expect(cited()).toEqual([ours.text])
  // The move is told before the next read, so the mail found in `Lot 5` keeps its piece: two mails
  // remain, not three, and the new folder does not make it citable.
  filesLeft([{ siteId: 'parc', path: theirs.path, to: filed.path }])
  read(ours, filed)
  expect(getState().pieces.filter(({ kind }) => kind === 'email')).toHaveLength(2)
  expect(cited()).toEqual([ours.text])
})
