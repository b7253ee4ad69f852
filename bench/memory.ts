import { type ChildProcess, execFileSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { startService } from '../desktop/startProcess.ts'
import type { Shell } from '../desktop/shell.ts'
import { setShell } from '../main/app/runningShell.ts'
import { indexer } from '../main/intake/indexerClient.ts'
import { fillMixedFolder } from './tools/mixedFolder.ts'

const FILES = 1500
const PEAK_MB = 1500
const IDLE_MB = 300

/** What the process that reads files takes of the memory, over a first pass with its scans and photos, and after it. */
export async function run(): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bench-'))
  let reader: ChildProcess | undefined
  const service = (_name: string, file: string) => (reader = startService(file, join(home, 'compiled')))
  setShell({ service } as Shell)
  let peak = 0
  const look = () => (peak = Math.max(peak, megabytes(reader, 'VmHWM')))
  const meter = setInterval(look, 250)
  try {
    await fillMixedFolder(home, join(home, 'site'), FILES)
    const start = performance.now()
    const { files, recognised } = await pass(join(home, 'site'))
    const seconds = Math.round((performance.now() - start) / 1000)
    tell(
      `memory at the peak of ${files} mixed files, ${recognised} of them recognised, in ${seconds} s`,
      look(),
      PEAK_MB,
    )
    await wait(60_000)
    tell('memory after an idle minute', megabytes(reader, 'VmRSS'), IDLE_MB)
  } finally {
    clearInterval(meter)
    indexer.stop()
    rmSync(home, { recursive: true })
  }
}

/** File after file, while two at a time are read from their images: every photo and plan, and each other scan once. */
async function pass(dir: string): Promise<{ files: number; recognised: number }> {
  const { paths } = await indexer.list(dir)
  const turns = [Promise.resolve(), Promise.resolve()]
  let recognised = 0
  for (const path of paths) {
    const { toRead, error, name } = await indexer.read(path, 'fr')
    if (!toRead || error || !/^0 |Photo|Plan A0/.test(name)) continue
    const turn = recognised++ % 2
    turns[turn] = turns[turn]!.then(async () => void (await indexer.ocr(await indexer.pages(path), dir, 'fr')))
  }
  await Promise.all(turns)
  return { files: paths.length, recognised }
}

/** Only Linux tells the highest figure so far. A process that has ended takes nothing. */
function megabytes(reader: ChildProcess | undefined, figure: 'VmHWM' | 'VmRSS'): number {
  if (!reader?.connected) return 0
  const status = `/proc/${reader.pid}/status`
  const kilobytes = existsSync(status)
    ? new RegExp(`${figure}:\\s*(\\d+)`).exec(readFileSync(status, 'utf8'))?.[1]
    : execFileSync('ps', ['-o', 'rss=', '-p', String(reader.pid)], { encoding: 'utf8' })
  return Math.round(Number(kilobytes ?? 0) / 1024)
}

function tell(what: string, taken: number, aim: number): void {
  console.log(`${what}: ${taken} MB, ${taken <= aim ? 'within' : 'OVER'} the aim of ${aim} MB`)
}
