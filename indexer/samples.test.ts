import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import type { Language } from '../core/siteRecords.ts'
import { type IndexerProcess, startIndexer } from './testing/indexerProcess.ts'

// Real files that nobody of this project wrote, among them broken and hostile ones, with what a good reader gets out of each.
const SAMPLES = join(import.meta.dirname, '../../shared/samples')
const there = existsSync(SAMPLES)

interface Truth {
  read?: {
    outcome: 'text' | 'empty' | 'error' | 'any'
    contains?: string[]
    absent?: string[]
    pages?: number
    toRead?: boolean
    kind?: string
    subject?: string
    author?: string
    date?: string
  }
  better?: { contains?: string[] }
  page_images?: number
  ocr?: { language: Language; words: string[]; share: number }
  upright?: { size: number[]; quadrants: number[][]; tolerance: number; unchanged: boolean }
}

const truth = there
  ? (JSON.parse(readFileSync(join(SAMPLES, 'truth.json'), 'utf8')) as { files: Record<string, Truth> }).files
  : {}
const files = Object.entries(truth)

describe.skipIf(!there)(`real files${there ? '' : ` (left out: there is no folder ${SAMPLES})`}`, () => {
  let indexer: IndexerProcess
  beforeAll(() => {
    indexer = startIndexer()
  })
  afterAll(() => indexer.stop())

  const pagesOf = (name: string) => indexer.ask({ type: 'pages', path: join(SAMPLES, name) })

  test.each(files)('%s', async (name, { read, better }) => {
    const file = await indexer.ask({ type: 'read', path: join(SAMPLES, name), language: 'fr' })
    const text = folded(file.text)
    for (const phrase of [...(read?.contains ?? []), ...(better?.contains ?? [])])
      expect(text).toContain(folded(phrase))
    for (const phrase of read?.absent ?? []) expect(text).not.toContain(folded(phrase))

    const { pages, toRead, kind, subject, author } = read ?? {}
    // Of an Outlook message they tell when it was delivered. It counts from when it was sent, as any other.
    const date = name.endsWith('.msg') ? undefined : read?.date
    expect(file).toMatchObject(
      JSON.parse(JSON.stringify({ pages, toRead, kind, subject, author, date })) as Partial<typeof file>,
    )
    if (read?.outcome === 'error') expect(file).toMatchObject({ error: expect.any(String), text: '', toRead: true })
    if (read?.outcome === 'text' || read?.outcome === 'empty') expect(file.error).toBeUndefined()
    if (read?.outcome === 'empty' && !better) expect(text.length).toBeLessThan(40)
    // No sample is a register of actions, though some headers look like one.
    expect(file.lists?.filter(({ kind }) => kind === 'actions') ?? []).toEqual([])
  })

  test.each(files.filter(([, { ocr }]) => ocr))('the scan %s', async (name, { ocr }) => {
    const images = await pagesOf(name)
    const { text, pages } = await indexer.ask({ type: 'ocr', images, cache: tmpdir(), language: ocr!.language })
    const found = ocr!.words.filter((word) => folded(text).includes(folded(word)))
    expect(found.length / ocr!.words.length).toBeGreaterThanOrEqual(ocr!.share)
    expect(pages).toBe(images.length)
  })

  test.each(files.filter(([, sample]) => sample.page_images !== undefined))('the pages of %s', async (name, sample) =>
    expect(await pagesOf(name)).toHaveLength(sample.page_images!),
  )

  test.each(files.filter(([, { upright }]) => upright))('%s stands upright', async (name, { upright }) => {
    const [page] = await pagesOf(name)
    const jpeg = Buffer.from(page!.base64, 'base64')
    expect(jpeg.equals(readFileSync(join(SAMPLES, name)))).toBe(upright!.unchanged)

    const { width, height, orientation = 1 } = await sharp(jpeg).metadata()
    expect([width, height, orientation]).toEqual([...upright!.size, 1])
    for (const [at, colour] of upright!.quadrants.entries()) {
      const half = { width: width / 2, height: height / 2 }
      const quadrant = { ...half, left: (at % 2) * half.width, top: Math.floor(at / 2) * half.height }
      const { channels } = await sharp(await sharp(jpeg).extract(quadrant).toBuffer()).stats()
      const distance = channels.map(({ mean }, channel) => Math.abs(mean - colour[channel]!))
      expect(Math.max(...distance)).toBeLessThanOrEqual(upright!.tolerance)
    }
  })

  test('a HEIC photo is refused where the system has no tool for it, and leaves nothing behind', async () => {
    if (process.platform === 'darwin' || process.platform === 'win32') return
    await expect(pagesOf('images/photo.heic')).rejects.toThrow('heic_unsupported_platform')
    expect(readdirSync(tmpdir()).filter((name) => name.startsWith('qb-heic-'))).toEqual([])
  })
})

/** Phrases are compared without capitals, white space and the shape of their apostrophes. */
function folded(text: string): string {
  return text.normalize('NFC').toLowerCase().replace(/\s/g, '').replace(/[’‘]/g, "'")
}
