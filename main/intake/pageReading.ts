import { join } from 'node:path'
import { ocrLanguage } from '../../core/dates.ts'
import type { OcrResult, PageImage, PieceReading } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/records.ts'
import { getWin } from '../app/engine.ts'
import { requireAccessible } from '../app/paths.ts'
import { shell } from '../app/platform.ts'
import { documentLanguage } from '../app/settings.ts'
import { tm } from '../app/texts.ts'
import { indexer } from './indexer.ts'
import { askTwice } from './reading.ts'

/** The least confidence, in percent, with which a text counts as read. */
const LEGIBLE = 55

/** Reads a scan or a photo on this machine. Null when it has no pages, or no text on them. */
export async function readPage(path: string): Promise<PieceReading | null> {
  requireAccessible(path)
  const images = await askTwice(() => indexer.pages(path), isOpen)
  if (images.length === 0) return null
  const language = documentLanguage()
  const { text, confidence, pages } = await recognizeText(images, language)
  if (!text) return null
  const readable = confidence >= LEGIBLE
  return {
    readable,
    text,
    nature: tm('main.reading.local', { confidence }),
    model: `tesseract:${ocrLanguage(language)}`,
    pages,
    ...(readable && { kindPending: true }),
  }
}

/** The text of page images, read with the language data that come with the application. */
export function recognizeText(images: PageImage[], language: Language): Promise<OcrResult> {
  const cache = join(shell().folder('userData'), 'tesseract')
  const data = shell().packaged ? join(shell().folder('resources'), 'tessdata') : undefined
  return askTwice(() => indexer.ocr(images, cache, language, data), isOpen)
}

/** After the last window has closed, nobody waits for a text. */
function isOpen(): boolean {
  return getWin() !== null
}
