/*
 * Checks that an export, a recording and a mail get their names although the rename is refused for
 * a moment, and that an ENOSPC is passed on at once. Each test gets a fresh temporary folder,
 * queues error codes with refuseRenames before it saves, and then looks at what lies in the
 * folder.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { answerFor } from '../../indexer/testing/otherDisks.ts'
import type { MailMemory } from '../mail/fetchedMessages.ts'
import { MailShelf } from '../mail/saveMailAndAttachments.ts'
import { fileAudio } from '../reports/savePdfAndRecording.ts'
import { replaceFile } from './replaceFile.ts'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'quillbeam-rename-'))
  onTestFinished(() => rmSync(dir, { recursive: true }))
})

/** The next renames fail with these codes, one each. */
function refuseRenames(...codes: string[]): void {
  const answer = answerFor('rename', (rename, ...paths) => {
    // Takes one code off the front per call. Once the list is empty, shift gives undefined and the
    // real rename runs.
    const code = codes.shift()
    return code ? Promise.reject(Object.assign(new Error(code), { code })) : rename(...paths)
  })
  onTestFinished(answer)
}

test.each([
  ['an export', () => replaceFile(join(dir, 'Registre.xlsx'), 'lines'), 'Registre.xlsx'],
  ['a recording', () => fileAudio(dir, 'a.webm', Buffer.from('sound')), 'Enregistrements/a.webm'],
  [
    'a mail',
    async () => {
      const shelf = await MailShelf.open(dir, { learn() {} } as unknown as MailMemory)
      await shelf.put({ id: 'a', subject: 'Plan' }, new Map([['message.eml', Buffer.from('Bonjour')]]))
    },
    'Emails/sans-date Plan 86f7e4/message.eml',
  ],
])('%s takes its name as soon as a virus scanner lets go of it', async (_, save, name) => {
  // In replaceFile these three refusals cost 65 + 130 + 195 = 390 ms of real waiting, and the
  // fourth try goes through.
  refuseRenames('EPERM', 'EBUSY', 'EACCES')
  await save()
  expect(readdirSync(dir, { recursive: true })).toContain(name)
})

test('a rename that fails for another reason fails at once', async () => {
  refuseRenames('ENOSPC')
  await expect(replaceFile(join(dir, 'Registre.xlsx'), 'lines')).rejects.toThrow('ENOSPC')
  // Empty, because replaceFile also removes the temporary file it wrote beside the target before
  // it throws again.
  expect(readdirSync(dir)).toEqual([])
})
