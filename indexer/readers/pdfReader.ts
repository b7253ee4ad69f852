// Reads and renders PDFs. Several threads may share one document: each opens it and takes the next page that is left.

import { closeSync, fstatSync, openSync, readFileSync, readSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { init, type WrappedPdfiumModule } from '@embedpdf/pdfium'
import { refuse } from '../../core/failureCodes.ts'
import type { PageImage } from '../../core/intakeRecords.ts'

export interface PdfShare {
  path: string
  /** The next page that no thread has taken. */
  next: Int32Array
  maxPages?: number
}

export interface PageResult<T> {
  /** Of the whole document. */
  count: number
  pages: [number: number, content: T][]
}

/** Pixels per unit of 1/72 inch. */
const SCALE = 1.6
/** Of one page. */
const MAX_PIXELS = 40_000_000

const ANNOTATIONS = 0x01
const RGBA_ORDER = 0x10
const WHITE = 0xffffffff
const WIDGET = 20
/** Combo boxes, list boxes and text fields. */
const TYPED_FIELDS = new Set([4, 5, 6])

const PASSWORD_NEEDED = 4

let library: Promise<WrappedPdfiumModule> | undefined

function load(): Promise<WrappedPdfiumModule> {
  const options = {
    wasmBinary: readFileSync(fileURLToPath(import.meta.resolve('@embedpdf/pdfium/pdfium.wasm'))),
    // Left to itself it takes our program's path, and can hold no letter beyond Latin-1.
    thisProgram: 'indexer',
  }
  library ??= init(options).then((pdfium) => {
    pdfium.PDFiumExt_Init()
    return pdfium
  })
  return library
}

export async function readPages(share: PdfShare): Promise<PageResult<string>> {
  return eachPage(share, (pdfium, page, form) => {
    const values = form ? fieldValues(pdfium, page, form) : []
    return [pageText(pdfium, page), ...values].join('\n')
  })
}

export async function renderPages(share: PdfShare): Promise<PageResult<PageImage>> {
  return eachPage(share, renderPage)
}

type PageWork<T> = (pdfium: WrappedPdfiumModule, page: number, form: number) => T | Promise<T>

async function eachPage<T>(share: PdfShare, work: PageWork<T>): Promise<PageResult<T>> {
  const pdfium = await load()
  try {
    return await openedPages(pdfium, share, work)
  } catch (error) {
    // After a failure inside, the library is in no state to read another file.
    if (!/^pdf_(?:password|damaged)$/.test((error as Error).message)) library = undefined
    throw error
  }
}

async function openedPages<T>(
  pdfium: WrappedPdfiumModule,
  { path, next, maxPages = Infinity }: PdfShare,
  work: PageWork<T>,
): Promise<PageResult<T>> {
  // The document reads from this copy until it is closed.
  const { copy, length } = copyFile(pdfium, path)
  const document = pdfium.FPDF_LoadMemDocument(copy, length, '')
  try {
    if (!document) refuse(pdfium.FPDF_GetLastError() === PASSWORD_NEEDED ? 'pdf_password' : 'pdf_damaged')
    return await withForm(pdfium, document, async (form) => {
      const count = pdfium.FPDF_GetPageCount(document)
      const pages: [number, T][] = []
      for (;;) {
        const number = Atomics.add(next, 0, 1)
        if (number >= Math.min(count, maxPages)) return { count, pages }
        const page = pdfium.FPDF_LoadPage(document, number)
        if (!page) continue
        try {
          pages.push([number, await work(pdfium, page, form)])
        } finally {
          pdfium.FPDF_ClosePage(page)
        }
      }
    })
  } finally {
    if (document) pdfium.FPDF_CloseDocument(document)
    pdfium.pdfium.wasmExports.free(copy)
  }
}

/** Reads a file straight into the library's memory. */
function copyFile({ pdfium }: WrappedPdfiumModule, path: string): { copy: number; length: number } {
  const file = openSync(path, 'r')
  try {
    const { size } = fstatSync(file)
    const copy = pdfium.wasmExports.malloc(size)
    if (!copy) refuse('pdf_too_large')
    let length = 0
    while (length < size) {
      const read = readSync(file, pdfium.HEAPU8, copy + length, size - length, length)
      if (read === 0) break
      length += read
    }
    return { copy, length }
  } finally {
    closeSync(file)
  }
}

/** Runs with the document's form opened, or with 0 when it has none. */
async function withForm<T>(
  pdfium: WrappedPdfiumModule,
  document: number,
  work: (form: number) => Promise<T>,
): Promise<T> {
  if (pdfium.FPDF_GetFormType(document) <= 0) return work(0)
  const info = pdfium.PDFiumExt_OpenFormFillInfo()
  const form = pdfium.PDFiumExt_InitFormFillEnvironment(document, info)
  try {
    return await work(form)
  } finally {
    pdfium.PDFiumExt_ExitFormFillEnvironment(form)
    pdfium.PDFiumExt_CloseFormFillInfo(info)
  }
}

function pageText(pdfium: WrappedPdfiumModule, page: number): string {
  const textPage = pdfium.FPDFText_LoadPage(page)
  if (!textPage) return ''
  try {
    const length = pdfium.FPDFText_CountChars(textPage)
    if (length <= 0) return ''
    const text = utf16(pdfium, 2 * (length + 1), (buffer) => 2 * pdfium.FPDFText_GetText(textPage, 0, length, buffer))
    // A word divided at a line's end comes with this mark in place of its hyphen and line break.
    return text.replaceAll('\ufffe', '-')
  } finally {
    pdfium.FPDFText_ClosePage(textPage)
  }
}

/** What was typed into the fields of a form, or chosen from their lists. */
function fieldValues(pdfium: WrappedPdfiumModule, page: number, form: number): string[] {
  const values: string[] = []
  const count = pdfium.FPDFPage_GetAnnotCount(page)
  for (let index = 0; index < count; index++) {
    const field = pdfium.FPDFPage_GetAnnot(page, index)
    if (pdfium.FPDFAnnot_GetSubtype(field) === WIDGET) {
      if (TYPED_FIELDS.has(pdfium.FPDFAnnot_GetFormFieldType(form, field))) {
        const size = pdfium.FPDFAnnot_GetFormFieldValue(form, field, 0, 0)
        values.push(utf16(pdfium, size, (buffer) => pdfium.FPDFAnnot_GetFormFieldValue(form, field, buffer, size)))
      }
    }
    pdfium.FPDFPage_CloseAnnot(field)
  }
  return values.filter((value) => value.trim())
}

/** A text that the library writes into a buffer, with a zero at its end. */
function utf16(pdfium: WrappedPdfiumModule, size: number, write: (buffer: number) => number): string {
  const { malloc, free } = pdfium.pdfium.wasmExports
  const buffer = malloc(size)
  try {
    const written = write(buffer)
    return Buffer.from(pdfium.pdfium.HEAPU8.buffer, buffer, Math.max(0, written - 2)).toString('utf16le')
  } finally {
    free(buffer)
  }
}

async function renderPage(pdfium: WrappedPdfiumModule, page: number, form: number): Promise<PageImage> {
  const area = pdfium.FPDF_GetPageWidthF(page) * pdfium.FPDF_GetPageHeightF(page) * SCALE ** 2
  const scale = area > MAX_PIXELS ? SCALE / Math.sqrt(area / MAX_PIXELS) : SCALE
  const width = Math.ceil(pdfium.FPDF_GetPageWidthF(page) * scale)
  const height = Math.ceil(pdfium.FPDF_GetPageHeightF(page) * scale)

  const bitmap = pdfium.FPDFBitmap_Create(width, height, 0)
  if (!bitmap) refuse('pdf_page_too_large')
  try {
    pdfium.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, WHITE)
    pdfium.FPDF_RenderPageBitmap(bitmap, page, 0, 0, width, height, 0, ANNOTATIONS | RGBA_ORDER)
    if (form) {
      pdfium.FORM_OnAfterLoadPage(page, form)
      pdfium.FPDF_FFLDraw(form, bitmap, page, 0, 0, width, height, 0, ANNOTATIONS | RGBA_ORDER)
      pdfium.FORM_OnBeforeClosePage(page, form)
    }
    const start = pdfium.FPDFBitmap_GetBuffer(bitmap)
    // No copy: nothing else runs in this thread's library until the picture is made.
    const pixels = pdfium.pdfium.HEAPU8.subarray(start, start + width * height * 4)
    const { default: sharp } = await import('../imageLibrary.ts')
    const png = await sharp(pixels, { raw: { width, height, channels: 4 } })
      .removeAlpha()
      .png({ compressionLevel: 2 })
      .toBuffer()
    return { mime: 'image/png', base64: png.toString('base64') }
  } finally {
    pdfium.FPDFBitmap_Destroy(bitmap)
  }
}
