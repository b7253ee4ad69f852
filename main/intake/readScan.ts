import { basename, join } from 'node:path'
import { ocrLanguage } from '../../core/chosenLanguage.ts'
import { messageOf } from '../../core/failureCodes.ts'
import type { OcrResult, PageImage, PieceReading } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/siteRecords.ts'
import { analyseInTurn } from '../analyses/runAnalysis.ts'
import { getWin } from '../app/engine.ts'
import { requireAccessible } from '../app/allowedPaths.ts'
import { shell } from '../app/runningShell.ts'
import { documentLanguage, hasUsableRouting } from '../app/storedSettings.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { tm } from '../app/lookUpText.ts'
import { forTreatment } from '../models/callModel.ts'
import type { Asked } from '../models/modelTurns.ts'
import { indexer } from './indexerClient.ts'
import { askTwice } from './readForDossier.ts'

/** The least confidence, in percent, with which a text counts as read. */
const LEGIBLE = 55

/**
 * Reads a scan or a photo: by a model where one may, else on this machine, or `here` in any case. Null when it has no pages,
 * or no text.
 */
export async function readPage(path: string, here = false): Promise<Asked<PieceReading>> {
  requireAccessible(path)
  const read = !here && isForModel() ? readByModel : readLocally
  const reading = await shutdownWork.untilClosing(() => read(path))
  if (!reading || reading === 'pending') return reading
  return { ...reading, ...(reading.readable && { kindPending: true }) }
}

function isForModel(): boolean {
  return hasUsableRouting() && forTreatment('document_reading') !== null
}

async function readByModel(path: string): Promise<Asked<PieceReading>> {
  const { readPages } = await import('../analyses/transcribeScan.ts')
  const asked = await analyseInTurn('document_reading', path, async ({ transport, usage }) => {
    const images = await askTwice(() => indexer.pagesForModel(path), isOpen)
    const reading = await readPages(basename(path), images, transport, documentLanguage(), usage)
    return reading && { ...reading, model: transport.id, pages: images.length }
  }).catch((error: unknown) => {
    // A model that sees nothing was sent nothing, and never will read this.
    if (messageOf(error) === 'modele_non_pris_en_charge') return readLocally(path)
    throw error
  })
  // The treatment may have been switched off while the pages were drawn.
  return asked === 'pending' && !isForModel() ? readLocally(path) : asked
}

async function readLocally(path: string): Promise<PieceReading | null> {
  const images = await askTwice(() => indexer.pages(path), isOpen)
  if (images.length === 0) return null
  const language = documentLanguage()
  const { text, confidence, pages } = await recognizeText(images, language)
  if (!text) return null
  return {
    readable: confidence >= LEGIBLE,
    text,
    nature: tm('main.reading.local', { confidence }),
    model: `tesseract:${ocrLanguage(language)}`,
    pages,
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
