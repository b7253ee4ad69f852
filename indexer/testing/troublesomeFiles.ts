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

/** An Outlook message that holds these texts, by the numbers of their properties. */
export function outlookMessage(texts: Record<string, string>): Buffer {
  const file = CFB.utils.cfb_new()
  for (const [property, text] of Object.entries(texts))
    CFB.utils.cfb_add(file, `/__substg1.0_${property}001F`, Buffer.from(text, 'utf16le'))
  return CFB.write(file, { type: 'buffer' }) as Buffer
}
