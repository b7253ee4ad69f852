// Files made for trying out the readers, some of which bring them to their knees.

import { deflateSync } from 'node:zlib'
import { CFB } from '@e965/xlsx'
import { pdfOf } from '../samplePdf.ts'
import { zip } from '../writeWorkbook.ts'

/** A PDF of one page that takes ages: a drawing made of ten others, each made of ten others, and so on. */
export function endlessPdf(): Buffer {
  const drawings = Array.from({ length: 12 }, (_, level) =>
    stream(
      `/Type/XObject/Subtype/Form/BBox[0 0 9 9]/Resources<</XObject<</X ${level + 6} 0 R>>>>`,
      '/X Do '.repeat(10),
    ),
  )
  const slow = stream('/Type/XObject/Subtype/Form/BBox[0 0 9 9]', 'q Q '.repeat(300_000))
  return pdfOf([
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 99 99]/Contents 4 0 R/Resources<</XObject<</X 5 0 R>>>>>>',
    stream('', '/X Do'),
    ...drawings,
    slow,
  ])
}

/** A PDF whose second page is lost. */
export function damagedPdf(text: string): Buffer {
  return pdfOf([
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R 99 0 R]/Count 2>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 600 800]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    stream('', `BT /F 12 Tf 40 700 Td (${text}) Tj ET`),
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ])
}

function stream(entries: string, content: string): string {
  const data = deflateSync(content).toString('latin1')
  return `<<${entries}/Filter/FlateDecode/Length ${data.length}>>\nstream\n${data}\nendstream`
}

/** A Word document of 88 KB whose ten million empty paragraphs fill any memory. */
export function greedyDocument(): Buffer {
  return wordDocument('<w:p/>'.repeat(10_000_000))
}

export function wordDocument(body: string, more: Record<string, string> = {}): Buffer {
  const main = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main'
  const types = 'http://schemas.openxmlformats.org/package/2006'
  const office = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument'
  const word = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml'
  const parts = {
    '[Content_Types].xml': `<Types xmlns="${types}/content-types"><Override PartName="/word/document.xml" ContentType="${word}"/></Types>`,
    '_rels/.rels': `<Relationships xmlns="${types}/relationships"><Relationship Id="rId1" Type="${office}" Target="word/document.xml"/></Relationships>`,
    'word/document.xml': `<w:document xmlns:w="${main}"><w:body>${body}</w:body></w:document>`,
    ...more,
  }
  return zip(Object.entries(parts).map(([name, xml]) => ({ name, data: Buffer.from(xml) })))
}

/** An Outlook message that holds these texts and moments, by the numbers of their properties, and these files. */
export function outlookMessage(held: Record<string, string | Date>, files: Record<string, string> = {}): Buffer {
  const file = CFB.utils.cfb_new()
  const put = (property: string, text: string) =>
    CFB.utils.cfb_add(file, `/${property}001F`, Buffer.from(text, 'utf16le'))
  const moments: Buffer[] = []
  for (const [property, value] of Object.entries(held)) {
    if (typeof value === 'string') {
      put(`__substg1.0_${property}`, value)
      continue
    }
    const moment = Buffer.alloc(16)
    moment.writeUInt32LE(parseInt(`${property}0040`, 16))
    // Tenths of microseconds since 1601.
    moment.writeBigUInt64LE((BigInt(value.getTime()) + 11_644_473_600_000n) * 10_000n, 8)
    moments.push(moment)
  }
  CFB.utils.cfb_add(file, '/__properties_version1.0', Buffer.concat([Buffer.alloc(32), ...moments]))
  for (const [at, [name, content]] of Object.entries(files).entries()) {
    const folder = `__attach_version1.0_#0000000${at}/__substg1.0_`
    put(`${folder}3707`, name)
    if (content) CFB.utils.cfb_add(file, `/${folder}37010102`, Buffer.from(content))
  }
  return CFB.write(file, { type: 'buffer' }) as Buffer
}
