import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import sharp from 'sharp'
import type { AppInfo } from '../../bridge/bridgeRecords.ts'
import { LANGUAGES } from '../../core/chosenLanguage.ts'
import { messageOf } from '../../core/failureCodes.ts'
import type { PageImage } from '../../core/intakeRecords.ts'
import type { Page } from '../../desktop/shell.ts'
import { pdfOf } from '../../indexer/samplePdf.ts'
import { Base, ENCRYPTION_NONE } from '../app/database.ts'
import { journalPath } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { settingsStore } from '../app/storedSettings.ts'
import { indexer } from '../intake/indexerClient.ts'
import { recognizeText } from '../intake/readScan.ts'
import { databasePath } from './offerRepair.ts'

// Proves on a real start that the parts work together, says so line by line, and ends the process with 0 or 1.

const BUDGET_MS = 180_000
const TEST_FIRM = 'Cabinet Essai'

export async function runSmoke(window: Page): Promise<never> {
  setTimeout(() => fail(`no verdict within ${BUDGET_MS / 1000} s`), BUDGET_MS)
  window.on('gone', ({ reason }) => fail(`renderer gone: ${reason}`))
  shell().on('gone', ({ type, reason }) => fail(`${type} process gone: ${reason}`))
  try {
    step(`version ${shell().version} · data ${shell().folder('userData')}`)
    await rendererMounted(window)
    step('renderer mounted')
    await checkBridge(window)
    step('preload IPC round trip')
    checkDatabase()
    step('base written and reopened')
    await checkPdf()
    await checkReading()
    console.log(`smoke: OK ${shell().version}`)
    return shell().exit(0)
  } catch (error) {
    // Where a process has ended, its requests fail a moment before the notice that names it.
    await wait(500)
    return fail(error)
  }
}

function step(name: string): void {
  console.log(`smoke: ${name}`)
}

/** Says why, with the end of the journal, and ends the process. */
export function fail(why: unknown): never {
  console.error(`smoke: FAIL — ${messageOf(why)}`)
  const journal = journalPath()
  try {
    if (journal) console.error(readFileSync(journal, 'utf8').split('\n').slice(-40).join('\n'))
  } catch {
    // The reason stands above.
  }
  return shell().exit(1)
}

async function rendererMounted(window: Page): Promise<void> {
  if (window.state === 'loading') await new Promise<void>((resolve) => window.on('ready', resolve))
  for (let probe = 0; probe < 60; probe++) {
    if (await window.run<boolean>(`document.querySelector('.app') !== null`)) return
    await wait(500)
  }
  throw new Error('the desk did not mount within 30 s')
}

async function checkBridge(window: Page): Promise<void> {
  const answer = await window.run<AppInfo>('quillbeam.info()')
  if (answer?.version !== shell().version) throw new Error(`IPC round trip answered ${JSON.stringify(answer)}`)
}

function checkDatabase(): void {
  const { read, write } = settingsStore()
  write({ firmName: TEST_FIRM })
  if (read().firmName !== TEST_FIRM) throw new Error('the base did not keep a setting')
  const reopened = Base.open(databasePath(), ENCRYPTION_NONE)
  const kept = (reopened.getDoc('settings', 'app') as { firmName?: unknown } | null)?.firmName
  reopened.close()
  if (kept !== TEST_FIRM) throw new Error(`the base reopened without the setting (${String(kept)})`)
}

async function checkPdf(): Promise<void> {
  const path = join(mkdtempSync(join(tmpdir(), 'quillbeam-smoke-')), 'page.pdf')
  writeFileSync(path, TINY_PDF)
  const pages = await indexer.pages(path, 1)
  const [page] = pages
  if (pages.length !== 1 || !page?.base64 || page.mime !== 'image/png') {
    throw new Error(`pdf rasterised to ${pages.length} page(s), ${page?.mime ?? 'no mime'}`)
  }
  step('pdf rasterised in the utility process')
}

async function checkReading(): Promise<void> {
  const image = await textImage()
  for (const language of LANGUAGES) {
    const { text, confidence } = await recognizeText([image], language)
    if (!/quillbeam/i.test(text)) {
      throw new Error(`ocr(${language}) read « ${text.trim().slice(0, 80)} » (confidence ${confidence})`)
    }
    step(`ocr read the image in ${language} (confidence ${Math.round(confidence)})`)
  }
}

async function textImage(): Promise<PageImage> {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="200">
    <rect width="720" height="200" fill="white"/>
    <text x="40" y="130" font-family="sans-serif" font-weight="bold" font-size="72">QUILLBEAM 2026</text></svg>`
  const png = await sharp(Buffer.from(drawing)).png().toBuffer()
  return { mime: 'image/png', base64: png.toString('base64') }
}

/** One empty page of 298 by 420 points. */
const TINY_PDF = pdfOf([
  '<< /Type /Catalog /Pages 2 0 R >>',
  '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
  '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 298 420] >>',
])
