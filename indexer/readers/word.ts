import mammoth from 'mammoth'
import { rebuildArchive } from '../archive.ts'
import { clean, pagesOfText } from '../text.ts'
import { WORKBOOK_LIMITS } from '../workbook.ts'

/** Parts that hold no text, pictures above all. */
const UNREAD_PARTS = /^(?:docProps|customXml|word\/(?:media|embeddings|theme|fonts|charts|activeX|printerSettings))\//i

export async function readDocx(bytes: Uint8Array): Promise<{ text: string; pages: number }> {
  let text = ''
  await mammoth.convertToHtml(
    { buffer: guarded(Buffer.from(bytes)) },
    {
      // The library's own plain text glues together the words on both sides of a line break.
      transformDocument(document: DocumentNode) {
        text = textOf(document)
        return { ...document, children: [] }
      },
    },
  )
  text = clean(text)
  return { text, pages: pagesOfText(text) }
}

function guarded(document: Buffer): Buffer {
  try {
    return rebuildArchive(document, UNREAD_PARTS, WORKBOOK_LIMITS)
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
  const inner = (node.children ?? []).map(textOf).join('')
  return node.type === 'paragraph' ? `${inner}\n\n` : inner
}
