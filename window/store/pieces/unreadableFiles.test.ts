import { afterEach, beforeEach, expect, test } from 'vitest'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import { translator } from '../../../locales/text.ts'
import { aFile } from '../../testing/sampleFiles.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { startedStore } from '../../testing/freshStore.ts'

let main: MainPart
let store: Awaited<ReturnType<typeof open>>

const open = () =>
  startedStore(
    () => import('./addFiles.ts'),
    () => import('./folderEvents.ts'),
    () => import('../../views/dossier/lastAndNextMeeting.ts'),
  )

beforeEach(async () => {
  main = startMainPart()
  main.addSite('Parc')
  store = await open()
})
afterEach(() => main.stop())

const piece = () => store.getState().pieces[0]!
const failing = (name: string, error: string, size = 900) => aFile(name, { text: '', toRead: true, error, size })

async function arrive(file: IndexedFile): Promise<void> {
  const end = store.followFolders()
  main.tell('onFile', { siteId: store.getState().site.id, file })
  await expect.poll(() => store.getState().toasts).toHaveLength(1)
  end()
}

test.each([
  ['CR 3.docx', 'docx_zip_corrupt', 'endommagé'],
  ['Suivi.xlsx', 'xlsx_not_a_zip', 'autre format'],
  ['Relance.msg', 'Unsupported file type!', 'autre format'],
  ['Plan.pdf', 'pdf_password', 'mot de passe'],
])('%s, replaced by a file that fails with %s, loses its text and counts as unread', async (name, error, words) => {
  store.addFiles([aFile(name)], 'indexing')
  await arrive(failing(name, error))
  expect(store.getState().toasts).toMatchObject([{ kind: 'info', detail: `${name} — non lue ${piece().ref}` }])
  expect(piece()).toMatchObject({ inProgress: false, text: expect.stringContaining(words) })
  expect(store.meetingLine(store.getState(), translator('fr')).label).toBe('1 pièce disponible · 1 non lue')
})

test('a file that another program holds keeps its text, is not told as read, and is read when it is free', async () => {
  const file = aFile('CR 3.docx')
  const [before] = store.addFiles([file], 'indexing')
  await arrive(failing(file.name, 'EBUSY: resource busy or locked'))
  expect(store.getState().toasts).toMatchObject([{ title: 'Pièce non lue' }])
  expect(piece()).toEqual({ ...before, outOfReach: true })
  expect(store.addFiles([file], 'indexing')).toEqual([before])
  // The very same file, on a machine that is too busy for it.
  expect(store.addFiles([failing(file.name, 'reading_timeout', file.size)], 'indexing')).toEqual([before])
})

test.each([
  [{ toRead: true, error: 'message_chiffre' }, /chiffré ou signé, à ouvrir dans votre messagerie/, true],
  [{ toRead: true, attachments: ['Plan.pdf'] }, /^Message sans texte. Pièces jointes : Plan.pdf\.$/, true],
  [{ toRead: false, attachments: ['Plan.pdf'] }, /Plan.pdf/, false],
  [{ toRead: false }, /^Message sans texte\.$/, false],
])('a message without a text is not called empty: %j', (file, text, unread) => {
  const mail = aFile('a.eml', { kind: 'email', subject: 'Plan', text: '' })
  store.addFiles([mail], 'indexing')
  // As an earlier version left it.
  store.set((state) => void (state.pieces = [{ ...piece(), text: 'a.eml (2 Ko) — fichier vide.' }]))
  store.addFiles([{ ...mail, ...file }], 'indexing')
  expect(piece().text).toMatch(text)
  expect(piece().meta.includes('illisible')).toBe(unread)
})

test('a TIFF, of which no page image is made, is not said to hold no text', () => {
  store.addFiles([aFile('PV.tif', { kind: 'photos', text: '', toRead: true })], 'indexing')
  expect(piece()).toMatchObject({ inProgress: false, meta: expect.stringContaining('illisible') })
})

test.each([
  'ECONNRESET: connection reset by peer, read',
  'ETIMEDOUT: connection timed out, open',
  'EHOSTDOWN: host is down, stat',
  'ENETUNREACH: network is unreachable, read',
  'ECANCELED: operation canceled, read',
  'Unknown system error -11: Unknown system error -11, read',
])('a new state that cannot be fetched wipes no text: %s', (error) => {
  const [before] = store.addFiles([aFile('CR 3.docx')], 'indexing')
  expect(store.addFiles([failing('CR 3.docx', error)], 'indexing')).toEqual([{ ...before, outOfReach: true }])
})

test('a scan that came while it was held is read once it is free', () => {
  store.addFiles([failing('PV.pdf', 'EBUSY: resource busy or locked')], 'indexing')
  expect(piece().inProgress).toBe(false)
  store.addFiles([aFile('PV.pdf', { text: '', toRead: true, size: 900 })], 'indexing')
  expect(piece().inProgress).toBe(true)
})
