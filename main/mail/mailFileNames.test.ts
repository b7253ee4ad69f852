/*
 * Pins down the names under which messages and attachments are written, using subjects and file
 * names full of separators, unseen signs, device names and excess length.
 */
import { expect, test } from 'vitest'
import { attachmentFileName, messageFolderName } from './mailFileNames.ts'

// The ending a9993e is the start of the SHA-1 of the id "abc". A cut at 60 would halve the emoji,
// so 59 letters remain.
test.each([
  ['2026-03-12T08:15:00Z', 'Réunion: lot CVC / planning', '2026-03-12 Reunion lot CVC planning a9993e'],
  ['2026-03-12T08:15:00Z', 'CR n°4\u0000\t../..', '2026-03-12 CR n°4 .. .. a9993e'],
  ['2026-03-12T08:15:00Z', `${'a'.repeat(59)}🏗`, `2026-03-12 ${'a'.repeat(59)} a9993e`],
  [null, null, 'sans-date sans objet a9993e'],
])('a message of %s about %j lies in "%s"', (receivedDateTime, subject, name) => {
  expect(messageFolderName({ id: 'abc', receivedDateTime, subject })).toBe(name)
})

// 図 takes three bytes in UTF-8: 78 of them and ".pdf" make 238, while 79 would make 241 and pass
// the 240 allowed.
test.each([
  ['..plan.pdf', 'plan.pdf'],
  ['...', 'piece-jointe-1'],
  [' .. ', 'piece-jointe-1'],
  ['../../x:y.pdf', '_.._x_y.pdf'],
  ['NUL.pdf', '_NUL.pdf'],
  ['devis\u202efdp.exe', 'devisfdp.exe'],
  ['\u2068.plan\u2069.pdf\u200b', 'plan.pdf'],
  [`${'a'.repeat(200)}.docx`, `${'a'.repeat(95)}.docx`],
  [`${'図'.repeat(99)}.pdf`, `${'図'.repeat(78)}.pdf`],
])('an attachment called %j is written as "%s"', (name, written) => {
  expect(attachmentFileName(name, 0)).toBe(written)
})

test.each([
  // the folder's length, the name's
  [100, 100],
  [180, 74],
  [250, 40],
])('in a folder whose path has %i characters, a long name keeps %i, so that Windows opens the file', (folder, kept) => {
  // 255 - 180 - 1 leaves 74; 255 - 250 - 1 leaves 4, which is raised to 40.
  const name = attachmentFileName(`${'a'.repeat(200)}.docx`, 0, 'd'.repeat(folder))
  expect([name.length, name.slice(-6)]).toEqual([kept, 'a.docx'])
})
