/*
 * Builds a folder of 2000 files and a few scanned pages, has the indexer read them, and times
 * common command-line tools on the same material. Every sample contains one known sentence, and a
 * word of it is looked for in each answer, so that a fast but empty reading can't count. The tools
 * pdftotext and tesseract, the latter with its French data, must be installed. The whole folder is
 * removed at the end.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PDFDocument, StandardFonts } from '@pdfme/pdf-lib'
import sharp from 'sharp'
import { startIndexer } from '../indexer/testing/indexerProcess.ts'
import { wordDocument } from '../indexer/testing/troublesomeFiles.ts'
import { writeWorkbook } from '../indexer/writeWorkbook.ts'
import { report } from './tools/measure.ts'

const PDFS = 1200
const OTHERS = 800
const PAGES = 10
const SCANS = 6

/**
 * The checks on what was read and recognised look for the word "plomberie", so it has to stay in
 * this sentence.
 */
const SENTENCE = 'Le lot plomberie confirme la pose des colonnes avant la fermeture des gaines, sous réserve du visa. '

/** A folder read as a pass reads it, file after file, and scanned pages, against the tools that others would use. */
export async function run(): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bench-'))
  const indexer = startIndexer()
  try {
    const pdfs = await fill(join(home, 'site'))
    const { paths: files } = await indexer.ask({ type: 'list', dir: join(home, 'site') })
    const reading = await time(async () => {
      for (const path of files) {
        const { text, error } = await indexer.ask({ type: 'read', path, language: 'fr' })
        if (error || !text.includes('plomberie')) throw new Error(`${path}: ${error ?? 'no text'}`)
      }
    })
    const pdftotext = await time(() => {
      for (const path of pdfs) execFileSync('pdftotext', [path, '-'], { maxBuffer: 1e8 })
    })
    // An aim of 1 means that all files, the 800 others included, may take no longer than pdftotext
    // takes for the PDFs alone.
    report(`${files.length} files read`, reading, `pdftotext on their ${PDFS} PDFs`, pdftotext, 1)

    const scans = await scannedPages(home)
    // Encoded before the clock starts, so that this work is not counted as recognition.
    const images = scans.map((scan) => ({ mime: 'image/png', base64: scan.png.toString('base64') }))
    const recognising = await time(async () => {
      const { text } = await indexer.ask({ type: 'ocr', images, cache: home, language: 'fr' })
      if (!text.includes('plomberie')) throw new Error('no text recognised')
    })
    const tesseract = await time(() => {
      for (const { path } of scans) execFileSync('tesseract', [path, '-', '-l', 'fra'], { stdio: 'pipe' })
    })
    report(`${SCANS} scanned pages recognised`, recognising, 'tesseract', tesseract, 1)
  } finally {
    indexer.stop()
    rmSync(home, { recursive: true })
  }
}

/**
 * A single run without a warm-up, unlike a median. An error in the work passes through, so no
 * figure is reported for a failed run.
 */
async function time(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** A site's folder; the answer names its PDFs. */
async function fill(site: string): Promise<string[]> {
  const samples: Record<string, Uint8Array> = {
    '.docx': wordDocument(`<w:p><w:r><w:t>${SENTENCE}</w:t></w:r></w:p>`.repeat(100)),
    '.xlsx': writeWorkbook({
      sheet: 'Registre',
      columns: [{ header: 'N°' }, { header: 'Action' }, { header: 'Lot' }],
      rows: Array.from({ length: 200 }, (_, at) => [`A-${at}`, SENTENCE, 'PLB']),
    }),
    '.eml': Buffer.from(
      `From: Durand <durand@example.fr>\r\nSubject: Gaines\r\nContent-Type: text/plain; charset=utf-8\r\n` +
        `Content-Transfer-Encoding: 8bit\r\n\r\n${SENTENCE.repeat(20)}`,
    ),
    '.txt': Buffer.from(SENTENCE.repeat(100)),
    '.pdf': await textPdf(),
  }
  // The samples lie beside the site's folder, not in it, so listing the site does not find them.
  for (const [ext, bytes] of Object.entries(samples)) writeFileSync(join(site, '..', `sample${ext}`), bytes)
  const copy = (name: string, ext: string) => {
    // The length of the name spreads the files over five folders: "CR 0" goes to "Lot 4", "Note
    // 799" to "Lot 8". The folder is made on first use, and the site's own folder with it.
    const folder = join(site, `Lot ${name.length}`)
    mkdirSync(folder, { recursive: true })
    copyFileSync(join(site, '..', `sample${ext}`), join(folder, name + ext))
    return join(folder, name + ext)
  }
  // Taking the kinds in turn gives 200 files of each.
  for (let at = 0; at < OTHERS; at++) copy(`Note ${at}`, ['.docx', '.xlsx', '.eml', '.txt'][at % 4]!)
  return Array.from({ length: PDFS }, (_, at) => copy(`CR ${at}`, '.pdf'))
}

async function textPdf(): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  const font = await document.embedFont(StandardFonts.Helvetica)
  for (let number = 1; number <= PAGES; number++) {
    const page = document.addPage()
    for (let line = 0; line < 55; line++) {
      // The last line, number 54, is drawn at 800 - 14 × 54 = 44, still on the page. More lines
      // would soon run off its lower edge.
      page.drawText(`${number}.${line} ${SENTENCE}`, { x: 40, y: 800 - 14 * line, size: 9, font })
    }
  }
  return document.save()
}

/** Pages of text as a scanner at 200 points per inch gives them. */
async function scannedPages(home: string): Promise<{ path: string; png: Buffer }[]> {
  // The pages are drawn at the same time, yet the result keeps their order. Each comes as bytes
  // for the indexer and as a file for tesseract.
  return Promise.all(
    Array.from({ length: SCANS }, async (_, number) => {
      // The last of the 45 lines stands at 150 + 46 × 44 = 2174, within the height of 2339.
      const lines = Array.from(
        { length: 45 },
        (_, line) => `<text x="120" y="${150 + 46 * line}">${number}.${line} ${SENTENCE}</text>`,
      )
      const page = `<svg xmlns="http://www.w3.org/2000/svg" width="1654" height="2339"><rect width="100%" height="100%" fill="#fff"/>
        <g font-family="serif" font-size="30">${lines.join('')}</g></svg>`
      // The slight blur takes away the perfect edges of drawn letters, which a scanner would not
      // give.
      const png = await sharp(Buffer.from(page)).blur(0.6).png().toBuffer()
      const path = join(home, `scan ${number}.png`)
      writeFileSync(path, png)
      return { path, png }
    }),
  )
}
