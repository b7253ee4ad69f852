/*
 * Measures the opening of a large older database, then builds a package and times its start and
 * its update. The two parts run one after the other, so neither slows the other's figures. The
 * second part serves the package from a feed that it starts itself, and needs the start timings
 * finished before it alters the installed package and lets it download.
 */
import { execFileSync } from 'node:child_process'
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { OWN_TARGET } from '../desktop/updates/updateFeed.ts'
import { Base, ENCRYPTION_REFUSED } from '../main/app/database.ts'
import { lookWithoutWriting } from '../main/app/checkDatabase.ts'
import { writeFrenchFile } from '../main/app/testing/olderDatabases.ts'
import {
  type Application,
  attach,
  endApplications,
  newHome,
  startApplication,
} from '../scenarios/scenarioApplication.ts'
import { startFeed } from '../scenarios/standInFeed.ts'
import { makeEarlier, usersMachine } from '../scenarios/installed.ts'
import { signArchive } from '../scripts/packaging/updateArchive.ts'
import { longestWait, median, report, reportWait } from './tools/measure.ts'

/** What a user waits for around a new version: the old file carried forward, the start, the download behind their work. */
export async function run(): Promise<void> {
  await migration()
  await packagedBuild()
  await endApplications()
}

async function migration(): Promise<void> {
  const home = newHome({ newcomer: true })
  const [french, path] = [join(home, 'french.db'), join(home, 'quillbeam.db')]
  writeFrenchFile(french, home)
  // Each text has 9 × 2222 = 19,998 characters, so the 2000 pieces come to about 40 million.
  const pieces = Array.from({ length: 2000 }, (_, id) => ({ id, kind: 'cr', texte: 'Réunion. '.repeat(2222) }))
  const db = new DatabaseSync(french)
  // The inner json() stores the pieces as an array; the bound text alone would go in as one long
  // string. Rows without a `pieces` key stay as they are, since json_replace adds no keys.
  db.prepare(`UPDATE documents SET json = json_replace(json, '$.pieces', json(?))`).run(JSON.stringify(pieces))
  db.close()
  const open = (): void => Base.open(path, ENCRYPTION_REFUSED).close()
  // The French file is copied over the last result before each run, because a file once opened is
  // already carried forward. The copying counts in the time.
  const carried = await median(3, () => {
    copyFileSync(french, path)
    open()
  })
  const copied = await median(3, () => writeFileSync(join(home, 'copy'), readFileSync(french), { flush: true }))
  report('a large French file carried forward', carried, 'one flushed copy of it', copied, 30)
  // By now the path holds a file already carried forward, so both the look and the opening are
  // those of an ordinary start.
  const looked = await median(9, () => lookWithoutWriting(path))
  report('the look at it before each start', looked, 'its whole opening', await median(9, open), 0.7)
}

async function packagedBuild(): Promise<void> {
  const [home, other] = [newHome(), newHome()]
  const feed = await startFeed(join(home, 'feed'))
  const machine = await usersMachine(home)
  const env = { ...process.env, QUILLBEAM_FEED_URL: feed.address, QUILLBEAM_FEED_PUBLIC_KEY: feed.publicKey }
  const script = join(import.meta.dirname, '..', 'scripts', 'package.ts')
  const printed = execFileSync(process.execPath, [script, '--out', feed.folder], { env, encoding: 'utf8' })
  // The script has to print the archive and the launcher as its last two lines; whatever it prints
  // before them is dropped.
  const [archive = '', launcher = ''] = printed.trimEnd().split('\n').slice(-2)
  const packaged = (): Promise<Application> => attach(machine.launch(launcher))
  const times: [number[], number[]] = [[], []]
  // Both starts are timed in every round, so that a machine growing slower or faster affects them
  // alike.
  for (let round = 0; round < 5; round++) {
    times[0].push(await untilShown(packaged))
    times[1].push(await untilShown(() => startApplication({ home: other })))
  }
  const [ours = 0, sources = 0] = times.map((all) => all.toSorted((a, b) => a - b)[2])
  report(`the start of the package for ${OWN_TARGET}`, ours, 'a start from the sources', sources, 1)

  makeEarlier(launcher)
  const app = await packaged()
  await app.page.locator('.app').waitFor()
  await signArchive(archive, 'latest', feed.privateKey)
  const started = performance.now()
  const wait = await longestWait(app.page, async () => {
    await app.ask('checkForUpdate')
    // Asks every 200 ms until the download is there, so the time printed below can be that much
    // too long. An error outcome throws, which ends the run.
    for (let state = await app.ask('updateState'); !state.downloaded; state = await app.ask('updateState')) {
      if (state.outcome === 'error') throw new Error(state.message ?? '')
      await app.page.waitForTimeout(200)
    }
  })
  console.log(`a new version fetched, unpacked and checked: ${(performance.now() - started).toFixed(0)} ms`)
  reportWait(wait, 100)
  await app.quit()
  feed.close()
}

/**
 * Takes a function, not a started application, so that the clock runs before the launch. Quitting
 * comes after the time is taken and leaves the next round a fresh start.
 */
async function untilShown(start: () => Promise<Application>): Promise<number> {
  const started = performance.now()
  const app = await start()
  await app.page.locator('.app').waitFor()
  const time = performance.now() - started
  await app.quit()
  return time
}
