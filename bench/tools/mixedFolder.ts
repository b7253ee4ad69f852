/*
 * Fills a folder with many files of mixed kinds while storing each content only once. Every kind
 * is built in memory, written as one original under `home`, and then hard-linked under `site` as
 * often as it has copies: twelve copies of an 80 MB file read as 960 MB and take up 80. Both
 * folders must therefore lie on the same file system, and changing one copy in place changes them
 * all.
 */
import { randomBytes } from 'node:crypto'
import { existsSync, linkSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { PDFDocument, StandardFonts } from '@pdfme/pdf-lib'
import sharp from 'sharp'
import { wordDocument } from '../../indexer/testing/troublesomeFiles.ts'
import { writeWorkbook } from '../../indexer/writeWorkbook.ts'

/** Real files that nobody of this project wrote. They take part where they are at hand. */
const SAMPLES = join(import.meta.dirname, '../../../shared/samples')
const SENTENCE = 'Le lot plomberie confirme la pose des colonnes avant la fermeture des gaines, sous réserve du visa. '
const MEGABYTE = 1024 * 1024

type Kind = [name: string, copies: number, content: Uint8Array]

/** Fills a folder as two years of a site do: many light files, heavy ones among them, plans and a phone's photos. */
export async function fillMixedFolder(home: string, site: string, count: number): Promise<void> {
  const photo = await aPhoto()
  const paragraph = `<w:p><w:r><w:t>${SENTENCE}</w:t></w:r></w:p>`
  const heavy: Kind[] = [
    ['Photo.jpg', 24, photo],
    ['Plan A0.pdf', 3, await aPdf({ pages: 1, lines: 0, size: [3370, 2384] })],
    ['DOE.pdf', 12, await aPdf({ pages: 300, weight: 80 * MEGABYTE })],
    ['CR illustré.pdf', 120, await aPdf({ pages: 12, weight: 8 * MEGABYTE })],
    ['CCTP.docx', 20, wordDocument(paragraph.repeat(20_000))],
    ['DPGF.xlsx', 12, aWorkbook(30_000)],
    ['Envoi des plans.eml', 30, aMail(20 * MEGABYTE)],
  ]
  const light: [string, Uint8Array][] = [
    ['CR.pdf', await aPdf({ pages: 8 })],
    ['Note.docx', wordDocument(paragraph.repeat(100))],
    ['Suivi.xlsx', aWorkbook(200)],
    ['Relance.eml', aMail(50_000)],
    ...samples(),
  ]
  // The heavy kinds make 221 files, and the light kinds share the rest evenly, rounded up. With a
  // count of 1000 and four light kinds, each gets 195, which makes 1001 files in all. A count
  // below 221 still gives all the heavy files and no light ones.
  const each = Math.ceil((count - heavy.reduce((sum, [, copies]) => sum + copies, 0)) / light.length)
  const kinds = [...heavy, ...light.map(([name, content]): Kind => [name, each, content])]
  for (const [at, [name, copies, content]] of kinds.entries()) {
    // The index keeps the originals apart, as several kinds share an extension.
    const original = join(home, `${at}${extname(name)}`)
    writeFileSync(original, content)
    for (let copy = 0; copy < copies; copy++) {
      // Copy 13 of the photo becomes `Lot 1/13 Photo.jpg`. Linking fails on a name that exists, so
      // the site must not have been filled before.
      const folder = join(site, `Lot ${copy % 12}`)
      mkdirSync(folder, { recursive: true })
      linkSync(original, join(folder, `${copy} ${name}`))
    }
  }
}

/**
 * Folders that are not there are skipped, so the filling also works without samples.
 */
function samples(): [string, Uint8Array][] {
  return ['pdf', 'word', 'excel', 'mail', 'outlook', 'texte']
    .map((kind) => join(SAMPLES, kind))
    .filter((folder) => existsSync(folder))
    .flatMap((folder) =>
      readdirSync(folder).map((name): [string, Uint8Array] => [name, readFileSync(join(folder, name))]),
    )
}

/** Twelve million pixels, taken upright, of a wall with a sign on it. */
function aPhoto(): Promise<Buffer> {
  // Without noise, the even grey would shrink to a very small JPEG.
  const noise = { type: 'gaussian', mean: 150, sigma: 12 } as const
  const sign = `<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="500"><rect width="100%" height="100%" fill="#fff"/>
    <text x="80" y="300" font-family="sans-serif" font-size="160">Gaine technique R+2</text></svg>`
  // The pixels are stored lying down, 4032 wide; orientation 6 only tells the reader to turn them
  // a quarter clockwise. A reader that ignores the tag sees the photo on its side.
  return sharp({ create: { width: 4032, height: 3024, channels: 3, background: '#999', noise } })
    .composite([{ input: Buffer.from(sign) }])
    .withMetadata({ orientation: 6 })
    .jpeg({ quality: 85 })
    .toBuffer()
}

/** `weight` stands for its pictures. */
async function aPdf({ pages = 1, lines = 50, weight = 0, size = [595, 842] }): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  const font = await document.embedFont(StandardFonts.Helvetica)
  for (let number = 0; number < pages; number++) {
    const page = document.addPage(size as [number, number])
    page.drawText('Plan du R+2, indice C', { x: 40, y: 820, size: 14, font })
    // Heights count from the bottom of the page: the last of 50 lines stands at 790 − 14 × 49 =
    // 104, still on the sheet.
    for (let line = 0; line < lines; line++) page.drawText(SENTENCE, { x: 40, y: 790 - 14 * line, size: 9, font })
  }
  // No page refers to this stream, so it adds size without showing. Random bytes do not compress,
  // which keeps the file at the weight asked for.
  if (weight > 0) document.context.register(document.context.stream(randomBytes(weight)))
  return document.save()
}

/**
 * The row number in each description makes every text different.
 */
function aWorkbook(rows: number): Buffer {
  return writeWorkbook({
    sheet: 'Prix',
    columns: ['Poste', 'Désignation', 'Unité', 'Quantité', 'Prix'].map((header) => ({ header })),
    rows: Array.from({ length: rows }, (_, at) => [`2.${at}`, `${at} ${SENTENCE}`, 'ml', at, at * 1.5]),
  })
}

/**
 * The weight counts the bytes before encoding. Base64 adds a third and the breaks after 76
 * characters a little more, so 20 MB become about 27.
 */
function aMail(weight: number): Buffer {
  const attachment = randomBytes(weight).toString('base64').replace(/.{76}/g, '$&\r\n')
  return Buffer.from(
    `From: durand@example.fr\r\nSubject: Plans\r\nContent-Type: multipart/mixed; boundary=limit\r\n\r\n` +
      `--limit\r\nContent-Type: text/plain; charset=utf-8\r\n\r\n${SENTENCE}\r\n` +
      `--limit\r\nContent-Type: application/pdf\r\nContent-Transfer-Encoding: base64\r\n\r\n${attachment}\r\n--limit--`,
  )
}
