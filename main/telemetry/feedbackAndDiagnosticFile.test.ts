/*
 * Runs the feedback handlers against a telemetry service started in a temporary folder, so that
 * consent, installation numbers and stored diagnostics play together. What would leave the machine
 * ends in the lists opened and mailed, and what was allowed in allowed. start() can be called
 * again within a test to have the service read the folder anew.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { OutgoingMail } from '../../bridge/bridgeRecords.ts'
import { FEEDBACK_ADDRESS } from '../../core/makerAddresses.ts'
import type { Desk, Shell } from '../../desktop/shell.ts'
import { setShell } from '../app/runningShell.ts'
import { feedbackRequests } from './feedbackAndDiagnosticFile.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'
import { aMachine, sharing } from './testing/telemetryMachine.ts'

let home: string
let opened: URL[]
let mailed: OutgoingMail[]
let allowed: string[]
let service: Telemetry
let requests: ReturnType<typeof feedbackRequests>

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-feedback-'))
  ;[opened, mailed, allowed] = [[], [], []]
  const desk: Partial<Desk> = { openAddress: async (address) => void opened.push(new URL(address)) }
  setShell({ desk, version: '0.6.0' } as Shell)
  start()
})
afterEach(() => {
  // The service works in this folder, so it is ended before the folder goes.
  service.end()
  rmSync(home, { recursive: true })
})

function start(): void {
  const machine = aMachine(home)
  service = machine.start()
  requests = feedbackRequests(service, {
    ...machine.tools,
    allowPath: (path) => void allowed.push(path),
    sendMail: async (message) => void mailed.push(message),
  })
}

const DRAFT = { kind: 'idea', channel: 'mail', message: ' Trier & compter ', includeInstallId: true, exportPath: null }

test('the file that the user may attach holds the installation’s numbers only when asked for', () => {
  // Each round withdraws consent and gives it again, which yields a new number. The third is
  // current, and the earlier two are expected as retired, the newest first.
  const ids = [1, 2, 3].map(() => {
    service.consent(sharing(false, false))
    return service.consent(sharing(true, true)).telemetryInstallId
  })
  const { path, json } = requests.exportDiagnostics(true)
  expect([readFileSync(path, 'utf8'), allowed]).toEqual([json, [path]])
  expect(JSON.parse(json)).toMatchObject({
    app: { version: '0.6.0', language: 'fr' },
    installId: ids[2],
    retiredInstallIds: [ids[1], ids[0]],
  })
  // Ignoring letter case makes the pattern catch retiredInstallIds as well.
  expect(requests.exportDiagnostics(false).json).not.toMatch(/installId/i)
})

test('a file that would be too large keeps the newest diagnostics', () => {
  // The running service is ended before its file is replaced; start() then puts a new one in its
  // place, which afterEach ends.
  service.end()
  const records = Array.from({ length: 99 }, (_, at) => ({ at: `${at}`, code: 'x'.repeat(8000) }))
  writeFileSync(join(home, 'diagnostics.json'), JSON.stringify(records))
  start()
  // The 99 records take some 792,000 bytes against a limit of 262,144. The first halving drops 50
  // and leaves 49, still too many; the second drops 25 and leaves 24, about 192,000 bytes. So 75
  // are gone from the old end.
  expect(JSON.parse(requests.exportDiagnostics(false).json).diagnostics).toEqual(records.slice(75))
})

test('a message goes to the maker by the mail client, which is told of the file, or by the user’s mailbox', async () => {
  // The path has to come from an export by the same handlers, as composeFeedback refuses others.
  const { path: exportPath } = requests.exportDiagnostics(false)
  await requests.composeFeedback({ ...DRAFT, kind: 'other', channel: 'graph', exportPath })
  expect(mailed).toMatchObject([{ subject: '[Quillbeam 0.6.0] Problème', attachments: [exportPath] }])
  expect(mailed[0]!.body).not.toContain('installation')

  const { telemetryInstallId: id } = service.consent(sharing(true, false))
  await requests.composeFeedback({ ...DRAFT, exportPath })
  const { pathname, searchParams } = opened[0]!
  expect([decodeURIComponent(pathname), searchParams.get('subject')]).toEqual([
    FEEDBACK_ADDRESS,
    '[Quillbeam 0.6.0] Idée',
  ])
  expect(searchParams.get('body')?.split('\n')).toEqual([
    'Trier & compter',
    '',
    `— Quillbeam 0.6.0 · ${process.platform} ${process.arch}`,
    `Identifiant d’installation : ${id}`,
    `Fichier de diagnostic à joindre : ${exportPath}`,
  ])
  // Without consent there is no current number, yet the last one is still cited, worded as the
  // previous one.
  service.consent(sharing(false, false))
  await requests.composeFeedback(DRAFT)
  expect(opened[1]?.searchParams.get('body')).toContain(`précédent (les mesures sont désactivées) : ${id}`)
})

// The path was never exported. The long message passes the cut whole, as each sign is one UTF-16
// unit, but becomes nine characters when escaped in an address: 180,000 in all.
test.each([
  [{ channel: 'graph', exportPath: '/chantiers/Parc/Marché.pdf' }, 'chemin_non_autorise'],
  [{ message: '€'.repeat(20_000) }, 'message_trop_long'],
])('a message that cannot go as it is fails, and nothing leaves (%#)', async (change, code) => {
  await expect(requests.composeFeedback({ ...DRAFT, ...change })).rejects.toThrow(code)
  expect([...mailed, ...opened]).toEqual([])
})
