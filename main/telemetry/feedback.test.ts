import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { MailMessage } from '../../bridge/records.ts'
import { DEFAULT_SETTINGS, FEEDBACK_ADDRESS } from '../../core/settings.ts'
import type { Desk, Shell } from '../../desktop/shell.ts'
import { setShell } from '../app/platform.ts'
import { feedbackRequests } from './feedback.ts'
import { telemetry } from './telemetry.ts'

let home: string
let opened: URL[]
let mailed: MailMessage[]
let allowed: string[]
let installId: string | null

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-feedback-'))
  opened = []
  mailed = []
  allowed = []
  installId = 'i-1'
  const desk: Partial<Desk> = { openAddress: async (address) => void opened.push(new URL(address)) }
  setShell({ desk, version: '0.6.0', folder: () => home } as Partial<Shell> as Shell)
})
afterEach(() => rmSync(home, { recursive: true }))

/**
 * Made once for all tests. That works because the tools and the shell read these variables at each
 * call, so what beforeEach or a test assigns takes effect.
 */
const { exportDiagnostics, composeFeedback } = feedbackRequests(telemetry(), {
  settings: () => ({ ...DEFAULT_SETTINGS, telemetryInstallId: installId }),
  saveSettings() {},
  language: () => 'fr',
  allowPath: (path) => void allowed.push(path),
  sendMail: async (message) => void mailed.push(message),
  window: () => null,
})

test('the file that the user may attach holds the installation’s number only when asked for', async () => {
  for (const [asked, id] of [
    [true, 'i-1'],
    [false, undefined],
  ] as const) {
    const { path, json } = await exportDiagnostics(asked)
    expect(readFileSync(path, 'utf8')).toBe(json)
    // Taking the path out leaves the list empty, so the second round cannot pass on the first
    // one's entry.
    expect(allowed.pop()).toBe(path)
    expect(JSON.parse(json)).toMatchObject({ app: { version: '0.6.0', language: 'fr' }, diagnostics: [] })
    expect(JSON.parse(json).installId).toBe(id)
  }
})

test('a message goes to the maker by the mail client, which is told of the file, or by the user’s mailbox', async () => {
  const draft = { kind: 'idea', message: ' Trier & compter ', includeInstallId: true, exportPath: '/d.json' }
  await composeFeedback({ ...draft, channel: 'mail' })
  const { pathname, searchParams } = opened[0]!
  expect(decodeURIComponent(pathname)).toBe(FEEDBACK_ADDRESS)
  expect(searchParams.get('subject')).toBe('[Quillbeam 0.6.0] Idée')
  // The message is trimmed, and the file's path must be the very last line, since this channel has
  // no other way to name it.
  expect(searchParams.get('body')).toMatch(
    /^Trier & compter\n\n— Quillbeam 0\.6\.0 · .+\n.*installation : i-1\nFichier de diagnostic à joindre : \/d\.json$/,
  )

  // The draft still asks for the number, but without one the line is left out.
  installId = null
  await composeFeedback({ ...draft, kind: 'other', channel: 'graph' })
  // A kind other than 'idea' is worded as a problem. Here the file travels as an attachment.
  expect(mailed).toMatchObject([{ subject: '[Quillbeam 0.6.0] Problème', attachments: ['/d.json'] }])
  expect(mailed[0]!.body).not.toContain('installation')
})
