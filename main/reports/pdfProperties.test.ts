import { PDFDocument } from '@pdfme/pdf-lib'
import { expect, test } from 'vitest'
import { markPdf, type ReportMark, xmpPacket } from './pdfProperties.ts'

const now = new Date('2026-09-18T07:42:05.000Z')
const mark: ReportMark = {
  appVersion: '0.6.0',
  reference: 'KPR-007',
  provider: 'mistral',
  model: 'm'.repeat(100),
  locale: 'fr',
}

test('a PDF keeps its title, and says who drafted and who validated it', async () => {
  const printed = await PDFDocument.create()
  printed.addPage()
  printed.setTitle('KPR-007 — Compte-rendu n°7')
  const bytes = await markPdf(await printed.save(), { ...mark, validatedBy: ' Léa\n <R&D> ' }, now)
  const marked = await PDFDocument.load(bytes, { updateMetadata: false })
  expect([marked.getTitle(), marked.getProducer(), marked.getSubject(), marked.getModificationDate()]).toEqual([
    'KPR-007 — Compte-rendu n°7',
    'Quillbeam 0.6.0',
    'KPR-007 — Rédigé avec l’IA de Quillbeam, validé par Léa <R&D>.',
    now,
  ])
  const text = Buffer.from(bytes).toString()
  expect(text).toContain(
    `<qb:aiModel>${'m'.repeat(64)}</qb:aiModel>\n   <qb:validatedBy>Léa &lt;R&amp;D&gt;</qb:validatedBy>`,
  )
  expect(text).toMatch(/\nxref\n/)
})

test.each([
  [{ validatedBy: ' ' }, 'DigitalSourceType aiAssisted humanValidation aiProvider aiModel reference'],
  [{ example: 'prepared' }, 'generationMode humanValidation learningExample reference'],
  [
    { example: 'generated', model: undefined },
    'DigitalSourceType aiAssisted humanValidation learningExample aiProvider reference',
  ],
] as const)('the packet of %o', (parts, names) => {
  const lines = xmpPacket({ ...mark, ...parts }, now).matchAll(/^ {3}<\w+:(\w+)>/gm)
  expect(Array.from(lines, ([, name]) => name).join(' ')).toBe(`CreatorTool MetadataDate Producer description ${names}`)
})

test('what cannot be marked is handed back as it is', async () => {
  const bytes = Buffer.from('no PDF')
  expect(await markPdf(bytes, mark)).toBe(bytes)
})
