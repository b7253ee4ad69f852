import { readFile, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import { refuse } from '../core/failureCodes.ts'
import { ERROR_TOO_HEAVY, MAX_PAGES_SIZE, MAX_SCAN_PAGES } from '../core/fileSizeLimits.ts'
import type { PageImage } from '../core/intakeRecords.ts'
import { rasterizePdf } from './pdfPages.ts'
import { heicToJpeg, uprightJpeg } from './convertPhotos.ts'

/** Photos that are passed on as they are stored. */
const IMAGES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
}

/** A file's pages as images, for a model or for text recognition. A format without any gives none. */
export async function pagesImages(path: string, maxPages = MAX_SCAN_PAGES): Promise<PageImage[]> {
  const { size } = await stat(path)
  if (size > MAX_PAGES_SIZE) refuse(ERROR_TOO_HEAVY)
  const ext = extname(path).toLowerCase()
  const mime = IMAGES[ext]
  if (mime) {
    const bytes = await readFile(path)
    return [page(mime, mime === 'image/jpeg' ? await uprightJpeg(bytes) : bytes)]
  }
  if (ext === '.pdf') return rasterizePdf(path, size, maxPages)
  if (ext === '.heic' || ext === '.heif') return [page('image/jpeg', await heicToJpeg(await readFile(path)))]
  return []
}

/** What every provider takes. An A4 page as it is drawn here is within both. */
const MODEL_SIDE = 2048
const MODEL_BYTES = 2_500_000
/** Some model servers refuse any other, or drop it without a word. */
const TAKEN: Partial<Record<string, string>> = { png: 'image/png', jpeg: 'image/jpeg' }

/** The pages at a size that providers take, and named as what they are: a photo's extension may be wrong. */
export async function pagesForModel(path: string, maxPages?: number): Promise<PageImage[]> {
  const pages = await pagesImages(path, maxPages)
  if (pages.length === 0) return pages
  const { default: sharp } = await import('./imageLibrary.ts')
  const fitted: PageImage[] = []
  for (const { base64 } of pages) {
    const bytes = Buffer.from(base64, 'base64')
    const image = sharp(bytes, { failOn: 'none' })
    const { width, height, format } = await image.metadata()
    const mime = TAKEN[format]
    if (mime && Math.max(width, height) <= MODEL_SIDE && bytes.length <= MODEL_BYTES) {
      fitted.push({ mime, base64 })
      continue
    }
    const smaller = image.autoOrient().resize(MODEL_SIDE, MODEL_SIDE, { fit: 'inside', withoutEnlargement: true })
    fitted.push(page('image/jpeg', await smaller.flatten({ background: 'white' }).jpeg({ quality: 80 }).toBuffer()))
  }
  return fitted
}

function page(mime: string, bytes: Buffer): PageImage {
  return { mime, base64: bytes.toString('base64') }
}
