// A user's first day with the Windows package, on Linux under Wine: npm run windows
// After a failure, what was tried stays in the folder that the last line names.
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import type { AppInfo, UpdateState } from '../bridge/bridgeRecords.ts'
import { addDaysIso, localDay } from '../core/dates.ts'
import { RUNTIME_OPTIONS } from '../desktop/updates/installation.ts'
import { damagedPdf } from '../indexer/testing/troublesomeFiles.ts'
import { writeWorkbook } from '../indexer/writeWorkbook.ts'
import { translator } from '../locales/text.ts'
import packageFile from '../package.json' with { type: 'json' }
import { openView } from '../scenarios/scenarioApplication.ts'
import { startFeed } from '../scenarios/standInFeed.ts'
import { makeEarlier } from '../scenarios/installed.ts'
import { marksOf } from '../scenarios/smallVersions.ts'
import { signArchive, writeArchive } from './packaging/updateArchive.ts'
import { assemble } from './packaging/assembly.ts'
import { windowsMachine } from './windows/wineMachine.ts'

// A locale that is not installed here would cost Wine the accents in names: the interface is in English.
const t = translator('en')
const { version } = packageFile
const SITE = 'Résidence l’Été — Lot 3'
const FIRM = 'Menuiserie Le Goff'
/**
 * Put between single quotes in the programs of keepKey, so it must not contain one.
 */
const KEY = 'sk-premier-jour'
/** Unpacking a version and checking it takes a minute or two under Wine. */
const PATIENCE_MS = 300_000

/**
 * Holds the machine, the feed, the output of runs and the picture of a failure, so that removing
 * this one folder clears them all.
 */
const home = mkdtempSync(join(tmpdir(), 'quillbeam-windows-'))
const machine = await windowsMachine(home)
const installed = join(machine.drive, 'Logiciels d’Anne Œuvre', 'Quillbeam')
const launcher = join(installed, 'Quillbeam.exe')
const feed = await startFeed(join(home, 'feed'))
let page!: Page
/** Where the last window was found: the next one is another. */
let seenAt = ''

// Each step builds on what the earlier ones left: the site opened here is looked for after the
// restart, and the update needs the download that startAgain waits for. The first failure
// therefore skips the rest.
try {
  await step('A package is made, and installed under an earlier number', install)
  await step('The terms, then the example as far as its PDF', readExample)
  await step('A folder with accents, and a question', openFolder)
  await step('A reminder of six late actions', remind)
  await step('The window closes', close)
  await step('A key is kept, without Microsoft’s runtime library', keepKey)
  await step('The next start: the site is there, the key can be read, a new version arrives', startAgain)
  await step('The new version takes over, and no console shows', update)
  await step('The self-check', checkItself)
} catch (error) {
  console.error(error)
  console.error(journal())
  // There is no page yet if the first steps fail, and a window that is gone cannot be pictured.
  // Neither may hide the error printed above.
  await page?.screenshot({ path: join(home, 'window.png') }).catch(() => {})
  console.error(`What was tried lies in ${home}`)
  // Only noted here, so that the machine is still ended below before the process exits with this
  // status.
  process.exitCode = 1
}
machine.end()
if (!process.exitCode) rmSync(home, { recursive: true, force: true, maxRetries: 5 })
process.exit()

/**
 * The line appears only after the work is done: the step that failed is the one after the last
 * line printed.
 */
async function step(name: string, work: () => unknown): Promise<void> {
  const began = Date.now()
  await work()
  console.log(`${name}: ${((Date.now() - began) / 1000).toFixed(1)} s`)
}

/**
 * The order matters. The archive is written while the application still bears its present number,
 * and only then is the installation set back, so that the feed has something newer to offer.
 */
async function install(): Promise<void> {
  const settings = { QUILLBEAM_FEED_URL: feed.address, QUILLBEAM_FEED_PUBLIC_KEY: feed.publicKey }
  const { application } = assemble(installed, 'win32-x64', settings)
  // Done before the archive is written, so that the version that arrives by update has the same
  // change.
  hide('VirtualAlloc2', join(application, 'node.exe'))
  await signArchive(await writeArchive(application, 'win32-x64', feed.folder), 'latest', feed.privateKey)
  makeEarlier(launcher)
}

/** Wine has only a part of this function. Where its name is not found, Node.js does as on an older Windows. */
function hide(name: string, program: string): void {
  const bytes = readFileSync(program)
  // The zero bytes on both sides make sure that the whole name is met, not a part of a longer one.
  const place = bytes.indexOf(`\0${name}\0`)
  assert(place > 0, `${program} does not name ${name}`)
  // The match begins at the zero byte, so place + name.length is the name's last letter:
  // VirtualAlloc2 becomes VirtualAlloc_. The file keeps its length, and nothing in it moves.
  bytes.write('_', place + name.length)
  writeFileSync(program, bytes)
}

async function readExample(): Promise<void> {
  await open()
  await page.getByText(t('terms.accept')).click()
  await page.getByText(t('consent.without')).click()
  await press(t('tutorial.start'))
  await press(t('tutorial.source'))
  await press(t('tutorial.prepared'))
  await page.locator('.tutorial [data-first-owner]').fill('Julien Marceau')
  await page.getByLabel(t('tutorial.reviewed')).check()
  await press(t('tutorial.export'))
  await press(t('tutorial.openPdf'))
  // The path is one of that Windows and has to be translated before it can be read from here.
  const pdf = await opened('.pdf')
  assert(readFileSync(machine.here(pdf)).length > 10_000, 'The PDF is empty')
}

async function openFolder(): Promise<void> {
  const folder = join(machine.drive, 'Chantiers', SITE)
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'Registre.xlsx'), lateRegister())
  writeFileSync(join(folder, 'Planning.pdf'), damagedPdf('Les menuiseries du lot 3 seront livrees lundi.'))
  // The same folder as above, as Windows writes it. The answer must be ready before the button
  // asks for a folder.
  machine.answer(`C:\\Chantiers\\${SITE}`)
  await press(t('shell.rail.openSite'))
  await page
    .getByText(t('shell.status.piece', { count: 2 }))
    .first()
    .waitFor()
  // Asked only once both files, the register and the planning, are counted.
  await press(t('dossier.ask.workflowLabel.delta'))
  await page.locator('.worksheet').waitFor()
}

function lateRegister(): Uint8Array {
  const titles = [
    'Livrer les menuiseries extérieures du préau et leurs quincailleries',
    'Poser les garde-corps de l’escalier nord après l’accord du contrôleur',
    'Transmettre les fiches techniques des châssis de désenfumage',
    'Reprendre le calfeutrement des baies du deuxième étage, façade ouest',
    'Remplacer le vitrage fêlé de la porte du hall d’entrée',
    'Régler les ferme-portes des circulations avant le passage de la commission',
  ]
  const today = localDay(new Date())
  const columns = ['N°', 'Action', 'Entreprise', 'Échéance'].map((header) => ({ header }))
  // Row 0 becomes A-011, due nine days ago, and row 5 becomes A-016, due four days ago: all six
  // are late, whatever the day of the run.
  const rows = titles.map((title, row) => [`A-0${row + 11}`, title, FIRM, addDaysIso(today, row - 9)])
  return writeWorkbook({ sheet: 'Suivi', columns, rows })
}

/**
 * The firm's address is entered in the register first, since the reminder's mail is expected to go
 * to it. The mail itself only tells the user to paste; the list of actions has to be on the
 * clipboard.
 */
async function remind(): Promise<void> {
  await openView(page, t('shell.rail.register'))
  await page
    .getByLabel(t('register.stakeholders.emailAria', { company: FIRM }))
    .first()
    .fill('yann@legoff.example')
  await openView(page, t('shell.rail.dossier'))
  await press(t('dossier.ask.workflowLabel.reminders'))
  await page.getByText(t('dossier.proposal.openInMailClient')).first().click()
  const mail = await opened('mailto:')
  assert(mail.length < 2083, 'Windows would not open this address')
  // The decoded text may have several lines, which the s flag lets the pattern cross.
  assert.match(decodeURIComponent(mail), /^mailto:yann@legoff\.example.*Ctrl\+V/s)
  // A field of our own shows what the user would get by pasting into the mail.
  await page.evaluate(() => document.body.appendChild(document.createElement('textarea')).focus())
  await page.keyboard.press('Control+V')
  const copied = await page.locator('body > textarea').inputValue()
  // The first and the last action stand for the whole list.
  assert(copied.includes('A-011') && copied.includes('A-016'), copied)
}

/** As the user does, with the window's own button. */
async function close(): Promise<void> {
  // With this option Playwright lets the page's closing handlers run and does not wait for the
  // end, so the processes are watched instead.
  await page.close({ runBeforeUnload: true })
  await until('the application has ended', () => machine.processes('node.exe').length === 0)
}

/** With the package's own code, in a process each. */
async function keepKey(): Promise<void> {
  // The second process shares nothing with the first but the database file and the key store, so a
  // key that lived only in memory would be missed.
  const keep = `secrets.putSecret('model-key:mistral', '${KEY}')`
  const read = `if (secrets.getSecret('model-key:mistral') !== '${KEY}') throw new Error('The key was lost.')`
  for (const work of [keep, read]) {
    // The relative imports are resolved from the working folder, which run sets to the folder of
    // the current version.
    const program = `
      import { openVault } from './desktop/keyStore.js'
      import { Base } from './main/app/database.js'
      const vault = await openVault('Quillbeam')
      if (!vault.available()) throw new Error('There is no key store.')
      const secrets = Base.open(process.env.BASE, vault)
      ${work}`
    await run(['--input-type=module', '--eval', program], { BASE: 'C:\\kept.db' })
  }
}

async function startAgain(): Promise<void> {
  await open()
  await page.getByRole('banner').getByText(SITE).waitFor()
  // The installation still bears the earlier number here. The next step may ask for the update
  // only when this download is complete.
  await until('the new version is ready', async () => (await ask<UpdateState>('updateState')).downloaded === version)
}

async function update(): Promise<void> {
  await ask('installUpdate')
  // The update closes the old window, so the page must be found anew before anything else is asked
  // of it.
  await attach()
  // The window must report the new number, and the launcher's marks must name it as current with
  // no other mark beside it.
  assert.deepEqual([(await ask<AppInfo>('info')).version, marksOf(launcher)], [version, { current: version }])
  await press(t('notes.close'))
  // Reading a file and showing a dialog start programs, each of which could show a console.
  writeFileSync(join(machine.drive, 'Chantiers', SITE, 'Note.txt'), 'Le portail est posé.')
  await page.locator('.feed').getByText('Note').first().waitFor()
  // The list still has the requests of earlier steps, so only a longer one shows that a new dialog
  // was asked for.
  const before = machine.asked().length
  await press(t('shell.rail.openSite'))
  await until('the dialog shows', () => machine.asked().length > before)
  assert.deepEqual(machine.consoles(), [])
  machine.answer('')
  await close()
}

async function checkItself(): Promise<void> {
  // A status of 0, which run insists on, is not enough: the output must also name the version that
  // has just taken over.
  const said = await run(['main\\main.js', '--unseen'], { QUILLBEAM_SMOKE: '1', QUILLBEAM_USER_DATA: 'C:\\checked' })
  assert(said.includes(`smoke: OK ${version}`), said)
}

/** Runs the package's Node.js in the folder of its version, and answers what it said. */
async function run(args: string[], env: NodeJS.ProcessEnv): Promise<string> {
  // Read at each call, so the same call runs the earlier version before the update and the new one
  // after it.
  const folder = join(installed, 'versions', readFileSync(join(installed, 'current'), 'utf8').trim())
  const file = join(home, 'said')
  // Otherwise the output of an earlier run could be taken for this one's.
  rmSync(file, { force: true })
  const child = machine.start(join(folder, 'node.exe'), [...RUNTIME_OPTIONS, ...args], { cwd: folder, env, said: file })
  const [status] = await once(child, 'exit')
  const said = readFileSync(file, 'utf8')
  assert.equal(status, 0, said)
  return said
}

async function open(): Promise<void> {
  machine.start(launcher)
  await attach()
}

/** Reaches the window of the last start. */
async function attach(): Promise<void> {
  const file = join(machine.data, 'browser', 'DevToolsActivePort')
  // Chromium writes the port and a path on two lines. Joined, "9222" and "/devtools/browser/x"
  // give "9222/devtools/browser/x", which completes the address below.
  const address = await until('a window shows', () => {
    const found = existsSync(file) ? readFileSync(file, 'utf8').replace('\n', '') : ''
    // After a restart the file may still name the former window. The empty answer makes until look
    // again.
    return found === seenAt ? '' : found
  })
  seenAt = address
  const browser = await chromium.connectOverCDP(`ws://127.0.0.1:${address}`)
  page = browser.contexts()[0]!.pages()[0]!
  page.setDefaultTimeout(PATIENCE_MS)
  // The application answers the question whether its window may close; without a listener the test tool would.
  page.on('dialog', () => {})
  // The calls of ask need this object, so nobody gets the page before it is there.
  await page.waitForFunction(() => 'quillbeam' in globalThis && document.readyState === 'complete')
}

/**
 * The name must match in full. Of several such buttons the last in the document is taken.
 */
function press(name: string): Promise<void> {
  return page.getByRole('button', { name, exact: true }).last().click()
}

/**
 * The operation goes into the page as code and without arguments, so it must be the name of a
 * method. A promise that it returns is awaited.
 */
function ask<Answer>(operation: string): Promise<Answer> {
  return page.evaluate(`quillbeam.${operation}()`)
}

/** What was handed to the system to be opened. */
function opened(text: string): Promise<string> {
  // Searches everything asked for since the start and takes the first match. A second wait for the
  // same text would get the old target at once.
  return until(`${text} is opened`, () => machine.asked().find(({ target }) => target?.includes(text))?.target)
}

/**
 * Looks every 100 ms until the answer is truthy: false, 0, an empty string and undefined all mean
 * "not yet". An error thrown by look ends the wait at once, and a look that hangs is not cut
 * short, as the time is checked only between two of them.
 */
async function until<T>(what: string, look: () => T | Promise<T>): Promise<NonNullable<T>> {
  for (const end = Date.now() + PATIENCE_MS; Date.now() < end; await wait(100)) {
    const found = await look()
    if (found) return found
  }
  throw new Error(`Not within ${PATIENCE_MS / 1000} s: ${what}`)
}

function journal(): string {
  const path = join(machine.data, 'logs', 'quillbeam.log')
  // The last thirty lines suffice for the report. A failure before the first start leaves no file
  // to read.
  return existsSync(path) ? readFileSync(path, 'utf8').split('\n').slice(-30).join('\n') : 'There is no journal.'
}
