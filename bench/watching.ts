import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { FolderWatch } from '../main/intake/folderWatch.ts'
import { longestBlock } from './tools/measure.ts'

const FOLDERS = 3000
const FILES = 50_000
const AIM_MS = 50

/** The watch of a large site's folder: how long it takes to start, and how long it keeps everything else waiting. */
export async function run(): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'quillbeam-bench-'))
  try {
    fill(home)
    const watch = new FolderWatch(home, { changed() {}, left() {}, lostCount() {}, failed() {} })
    let ready = 0
    const starting = await longestBlock(async () => {
      const start = performance.now()
      await watch.start()
      ready = performance.now() - start
    })
    const ending = await longestBlock(() => watch.close())
    console.log(`the watch of ${FOLDERS} folders with ${FILES} files: started in ${ready.toFixed(0)} ms`)
    const longest = Math.max(starting, ending)
    const verdict = longest <= AIM_MS ? 'within' : 'OVER'
    console.log(`  longest pause ${longest.toFixed(0)} ms, ${verdict} the aim of ${AIM_MS} ms`)
  } finally {
    rmSync(home, { recursive: true })
  }
}

/** Folders four levels deep, as a site's years of documents lie. */
function fill(home: string): void {
  const folders = Array.from({ length: FOLDERS }, (_, at) =>
    join(home, `${at % 5}`, `Lot ${at % 20}`, `${at % 200}`, `Réunion ${at}`),
  )
  for (const folder of folders) mkdirSync(folder, { recursive: true })
  for (let at = 0; at < FILES; at++) writeFileSync(join(folders[at % FOLDERS]!, `CR ${at}.pdf`), '')
}
