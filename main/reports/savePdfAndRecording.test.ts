import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { numberingOf } from '../../core/reports/reportNumbering.ts'
import { listAsLinks } from '../../indexer/testing/otherDisks.ts'
import { Base, ENCRYPTION_REFUSED } from '../app/database.ts'
import { continueAudio, fileAudio, fileConsent, filedReports, filePdf } from './savePdfAndRecording.ts'

let dir: string
let base: Base
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'quillbeam-filing-'))
  base = Base.open(':memory:', ENCRYPTION_REFUSED)
})
afterEach(() => {
  base.close()
  rmSync(dir, { recursive: true })
})

const contents = (folder: string) =>
  Object.fromEntries(
    readdirSync(join(dir, folder)).map((name) => [name, readFileSync(join(dir, folder, name), 'utf8')]),
  )

test('a recording never takes the place of another, and one handed over twice is filed once', async () => {
  const paths = await Promise.all(['one', 'two', 'one'].map((text) => fileAudio(dir, 'a/b:c.webm', Buffer.from(text))))
  expect(paths.map((path) => basename(path))).toEqual(['a_b_c.webm', 'a_b_c (2).webm', 'a_b_c.webm'])
  await fileConsent(dir, 'Cabinet\r\nVidal')
  await fileConsent(dir, 'second')
  expect(contents('Enregistrements')).toEqual({
    'a_b_c.webm': 'one',
    'a_b_c (2).webm': 'two',
    'consentements-enregistrement.txt': 'Cabinet Vidal\nsecond\n',
  })
})

test('a recording grows in its file, and is completed where it was cut short', async () => {
  const more = (text: string, from: number) => continueAudio(dir, 'a.webm', Buffer.from(text), from)
  await fileAudio(dir, 'a.webm', Buffer.from('one, '))
  await more('two, ', 5)
  await expect(more('three', 5)).rejects.toThrow('audio_format_invalide')
  await fileAudio(dir, 'a.webm', Buffer.from('one, two, three'))
  writeFileSync(join(dir, 'Enregistrements', 'b.webm'), 'dictated')
  await expect(continueAudio(dir, 'b.webm', Buffer.from('!'), 8)).rejects.toThrow('chemin_non_autorise')
  expect(contents('Enregistrements')).toEqual({ 'a.webm': 'one, two, three', 'b.webm': 'dictated' })
})

const report = { siteId: 's', reference: 'PAR/001', status: 'issued', integrityHash: 'aaaa…bbbb' } as const

test.each([
  ['a PDF', (gone: string) => filePdf(base, gone, report, Buffer.from('print'))],
  ['a recording', (gone: string) => fileAudio(gone, 'a.webm', Buffer.from('sound'))],
  ['a consent', (gone: string) => fileConsent(gone, 'agreed')],
])('%s does not make a site’s folder anew that has gone meanwhile', async (_, fileInto) => {
  await expect(fileInto(join(dir, 'gone'))).rejects.toThrow('ENOENT')
  expect(readdirSync(dir)).toEqual([])
})

test.each([
  ['its own earlier print', {}, null, false],
  ['that of a site which had the folder before', { siteId: 'earlier' }, null, true],
  ['that of another report of this number', { integrityHash: 'cccc…dddd' }, null, true],
  ['its own print, signed since', {}, 'signed', true],
])('a PDF finds %s in its place', async (_, earlier, edit, keptAside) => {
  const path = await filePdf(base, dir, { ...report, ...earlier }, Buffer.from('first'))
  if (edit) writeFileSync(path, edit)
  utimesSync(path, new Date(), new Date('2026-07-07T12:00Z'))
  for (const text of ['second', 'third']) await filePdf(base, dir, report, Buffer.from(text))
  expect(contents('Comptes-rendus')).toEqual({
    'PAR_001.pdf': 'third',
    ...(keptAside && { 'PAR_001 — 2026-07-07.pdf': edit ?? 'first' }),
  })
})

test('a PDF that cannot take its name leaves no file behind', async () => {
  mkdirSync(join(dir, 'Comptes-rendus', 'PAR_001.pdf'), { recursive: true })
  await expect(filePdf(base, dir, report, Buffer.from('x'))).rejects.toThrow('EISDIR')
  expect(readdirSync(join(dir, 'Comptes-rendus'))).toEqual(['PAR_001.pdf'])
})

test.each([false, true])(
  'reports are told apart by the folders that they lie in (called links: %s)',
  async (asLinks) => {
    expect(await filedReports(dir)).toEqual([])
    for (const [folder, name] of [
      ['OPC', 'CR 14.pdf'],
      ['MOE', 'CR 58.pdf'],
      ['MOE', '.CR 59.pdf'],
      ['../Gare', 'CR 60.pdf'],
    ] as const) {
      mkdirSync(join(dir, 'Comptes-rendus', folder), { recursive: true })
      writeFileSync(join(dir, 'Comptes-rendus', folder, name), '')
    }
    symlinkSync(join(dir, 'Gare'), join(dir, 'Comptes-rendus', 'OPC', 'Gare'))
    if (asLinks) onTestFinished(listAsLinks())
    const files = await filedReports(dir)
    expect(files.toSorted()).toEqual([join('MOE', 'CR 58.pdf'), join('OPC', 'CR 14.pdf')])
    expect(numberingOf('GAR', [], files).next).toBe(15)
  },
)
