// Reads the text of page images on this machine. The data for French and English come with the application.

import { createRequire } from 'node:module'
import { availableParallelism } from 'node:os'
import { dirname, join } from 'node:path'
import { ocrLanguage } from '../core/chosenLanguage.ts'
import type { OcrResult, PageImage } from '../core/intakeRecords.ts'
import type { Language } from '../core/siteRecords.ts'
import type { OcrTasks } from './readers/ocrThread.ts'
import { Threads } from './threads.ts'

/** Of one page. */
const SECONDS = 180

/** Pages of one language that are read at the same time. Each thread takes some 100 MB. */
const MOST_PAGES = Math.max(1, Math.min(3, Math.floor(availableParallelism() / 2)))

type ReadPage = Pick<OcrResult, 'text' | 'confidence'>

const workers = new Map<string, Threads<OcrTasks>>()

export async function readLocally(images: PageImage[], language: Language, langPath?: string): Promise<OcrResult> {
  const worker = workerOf(ocrLanguage(language), langPath)
  const pages = await Promise.all(images.map(({ base64 }) => inTurn(base64, () => readPage(worker, base64))))
  return {
    text: pages
      .map(({ text }) => text)
      .filter(Boolean)
      .join('\n\n')
      .replace(/[ \t]+/g, ' ')
      .trim(),
    confidence: Math.round(pages.reduce((sum, page) => sum + page.confidence, 0) / (pages.length || 1)),
    pages: images.length,
  }
}

/** In per cent. A page that is read with less certainty may have been scanned upside down. */
const CERTAIN = 60

async function readPage(worker: Threads<OcrTasks>, base64: string): Promise<ReadPage> {
  const page = await worker.run('readImage', base64)
  if (page.confidence >= CERTAIN) return page
  const turned = await worker.run('readTurned', base64).catch(() => page)
  return certainText(turned) > certainText(page) ? turned : page
}

/** A single word among stains may look certain by chance. */
function certainText({ text, confidence }: ReadPage): number {
  return text.length * confidence
}

/** More than a usual photo has. Recognising takes some 25 bytes for each. */
const LARGE_PIXELS = 13_000_000
let large: Promise<unknown> = Promise.resolve()

/** Plans and other large images are read one after the other. */
async function inTurn<Page>(base64: string, read: () => Promise<Page>): Promise<Page> {
  const { default: sharp } = await import('./imageLibrary.ts')
  const { width, height } = await sharp(Buffer.from(base64, 'base64')).metadata()
  if (width * height <= LARGE_PIXELS) return read()
  const page = large.then(read)
  large = page.catch(() => {})
  return page
}

/** The threads of a language, started when its first page comes. */
function workerOf(name: 'fra' | 'eng', langPath = dataFolder(name)): Threads<OcrTasks> {
  const worker =
    workers.get(name) ??
    new Threads<OcrTasks>(new URL('./readers/ocrThread.ts', import.meta.url), {
      most: MOST_PAGES,
      seconds: SECONDS,
      keptMegabytes: 300,
      workerData: join(langPath, `${name}.traineddata.gz`),
    })
  workers.set(name, worker)
  return worker
}

function dataFolder(name: string): string {
  const data = createRequire(import.meta.url).resolve(`@tesseract.js-data/${name}/package.json`)
  return join(dirname(data), '4.0.0_best_int')
}
