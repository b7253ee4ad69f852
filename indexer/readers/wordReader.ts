import mammoth from 'mammoth'
import { foreignParts, rebuildArchive, type ZipEntry } from '../zipArchive.ts'
import { clean, decodeText, htmlText, pagesOfText } from '../cleanText.ts'
import { WORKBOOK_LIMITS } from '../sanitizeWorkbook.ts'

/** Parts that hold no text, pictures above all, and whatever is no XML. */
const UNREAD_PARTS =
  /^(?:docProps|customXml|word\/(?:media|embeddings|theme|fonts|charts|activeX|printerSettings))\/|(?<!\.xml|\.rels)$/i

/** Programs that export to Word often wrap a web page in it. Word shows it as part of the text. */
const WEB_PAGES = /\.(?:x?html?|mht(?:ml)?)$/i

const BLOCK_END = /<\/(?:p|div|li|tr|h\d)>|<br\b[^>]*>/gi

export async function readDocx(bytes: Uint8Array): Promise<{ text: string; pages: number }> {
  const { document, webPages } = guarded(Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length))
  let text = ''
  await mammoth.convertToHtml(
    { buffer: document },
    {
      // The library's own plain text glues together the words on both sides of a line break.
      transformDocument(body: DocumentNode) {
        text = textOf(body)
        return { ...body, children: [] }
      },
    },
  )
  for (const page of webPages) text += `\n\n${await textOfPage(page)}`
  text = clean(text)
  return { text, pages: pagesOfText(text) }
}

async function textOfPage({ name, data }: ZipEntry): Promise<string> {
  if (!/\.mht(?:ml)?$/i.test(name)) return htmlText(decodeText(data).replace(BLOCK_END, '$&\n'))
  // A page with its pictures is packed like a mail.
  return (await (await import('./mailReader.ts')).readEml(data)).text
}

function guarded(archive: Buffer): { document: Buffer; webPages: ZipEntry[] } {
  try {
    const document = rebuildArchive(archive, UNREAD_PARTS, WORKBOOK_LIMITS)
    return { document, webPages: foreignParts(archive, WEB_PAGES, WORKBOOK_LIMITS) }
  } catch (cause) {
    // The codes are those of workbooks.
    throw new Error((cause as Error).message.replace('xlsx', 'docx'), { cause })
  }
}

interface DocumentNode {
  type: string
  value?: string
  children?: DocumentNode[]
}

function textOf(node: DocumentNode): string {
  if (node.type === 'text') return node.value ?? ''
  if (node.type === 'tab') return '\t'
  if (node.type === 'break') return '\n'
  if (node.type === 'tableRow') return `${rowText(node)}\n\n`
  const inner = (node.children ?? []).map(textOf).join('')
  return node.type === 'paragraph' ? `${inner}\n\n` : inner
}

/** A row of a table on one line, as a workbook's is. One that only frames paragraphs keeps them. */
function rowText({ children = [] }: DocumentNode): string {
  const cells = children.map((cell) => textOf(cell).trim()).filter(Boolean)
  return cells.length > 1 && cells.every(({ length }) => length < 300)
    ? cells.join(' · ').replace(/\s+/g, ' ')
    : cells.join('\n\n')
}
