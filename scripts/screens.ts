// Takes pictures of every screen in both languages and two sizes: npm run screens -- [name…] [--page]
import { mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import type { Page } from 'playwright-core'
import { LANGUAGES } from '../core/chosenLanguage.ts'
import { type Language, translator } from '../locales/text.ts'
import { endApplications, newHome, startApplication } from '../scenarios/scenarioApplication.ts'
import { startPlainPage } from '../scenarios/plainPage.ts'
import { Connector } from '../scenarios/connectByClicks.ts'
import { startMailbox } from '../scenarios/startMailbox.ts'
import { Providers, withProviders } from '../scenarios/startConnected.ts'
import { scriptedModel } from '../scenarios/scriptedModel.ts'
import { requireKnown } from './requireKnownName.ts'
import { APPLICATION, PAGE } from './screenList.ts'
import type { Shot } from './screens/shot.ts'
import { CONNECTION } from './screens/connectionPictures.ts'
import { photographMeeting } from './screens/meetingPictures.ts'
import { MAILBOX, mailboxHome } from './screens/mailboxPictures.ts'

/**
 * Each picture is taken in both; its file is told apart by the width alone, so no two may share
 * one. Pages start in the first.
 */
const SIZES = [
  { width: 1280, height: 720 },
  { width: 1920, height: 1080 },
]
const LOCALES: Record<Language, string> = { fr: 'fr-FR', en: 'en-GB' }
const AT_ONCE = 6
/** So many pages load at once, and the machine may have other work. */
const PATIENCE_MS = 90_000

const folder = join(import.meta.dirname, '..', 'dist', 'screens')
const { positionals, values } = parseArgs({ allowPositionals: true, options: { page: { type: 'boolean' } } })
/**
 * The meeting is photographed as a whole, so one name stands for all of its pictures.
 */
const inApplication = [...APPLICATION, ...CONNECTION, { name: 'meeting' }, ...MAILBOX]
const known = values.page ? PAGE : [...PAGE, ...inApplication]
requireKnown(
  positionals,
  known.map(({ name }) => name),
  'picture',
)
const isWanted = ({ name }: { name: string }): boolean => positionals.length === 0 || positionals.includes(name)

// A run for certain names leaves the other pictures as they are.
if (positionals.length === 0) rmSync(folder, { recursive: true, force: true })
for (const language of LANGUAGES) mkdirSync(join(folder, language), { recursive: true })
try {
  await photographPage(PAGE.filter(isWanted))
  // An application is started only if one of its pictures is wanted.
  if (!values.page && APPLICATION.some(isWanted)) await Promise.all(LANGUAGES.map(photographApplication))
  if (!values.page && CONNECTION.some(isWanted)) for (const language of LANGUAGES) await photographConnection(language)
  for (const language of !values.page && isWanted({ name: 'meeting' }) ? LANGUAGES : []) {
    await photographMeeting(language, speaking(language).LANG, (page, name) => photograph(page, language, name))
  }
  if (!values.page && MAILBOX.some(isWanted)) for (const language of LANGUAGES) await photographMailbox(language)
  console.log(`The pictures are in ${folder}`)
} finally {
  // photographApplication does not quit what it starts, so that is left to this call, also when a
  // step has failed.
  await endApplications()
}

async function photographPage(shots: Shot[]): Promise<void> {
  const plain = await startPlainPage()
  const waiting = shots.flatMap((shot) => LANGUAGES.map((language) => ({ shot, language })))
  // The workers draw from one list: `shift` takes a pair out before any `await`, so no pair is
  // done twice. Three shots in two languages make six pairs, one for each of the six.
  const work = async (): Promise<void> => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const { shot, language } = next
      // A page made straight from the browser has a context of its own, so no shot sees what
      // another stored.
      const page = await plain.browser.newPage({
        viewport: SIZES[0],
        locale: LOCALES[language],
        reducedMotion: 'reduce',
      })
      page.setDefaultTimeout(PATIENCE_MS)
      await page.goto(plain.address + (shot.address ?? ''))
      await page.locator('#root > *').waitFor()
      await shot.act?.(page, translator(language))
      await photograph(page, language, shot.name)
      await page.close()
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, work))
  await plain.close()
}

async function photographApplication(language: Language): Promise<void> {
  const app = await startApplication({
    home: newHome({ newcomer: true }),
    env: speaking(language),
  })
  // Each step builds on those before it, so all are played and only the wanted ones photographed.
  // For `app-6-inbox` alone, the site is still opened first.
  for (const { name, act } of APPLICATION) {
    await act?.(app, translator(language))
    if (isWanted({ name })) await photograph(app.page, language, name)
  }
}

async function photographConnection(language: Language): Promise<void> {
  const providers = await Providers.start()
  providers.script = scriptedModel
  try {
    const env = speaking(language)
    const app = await startApplication(withProviders(providers, { env }))
    const user = new Connector(app.page, language)
    await app.page.setViewportSize(SIZES[0]!)
    // Stops after the last step that is wanted: for `model-entry` alone, at index 1, the slice
    // ends before 2 and two steps are played. The caller has made sure that there is one.
    for (const { name, act } of CONNECTION.slice(0, CONNECTION.findLastIndex(isWanted) + 1)) {
      await act(user, providers, app)
      if (isWanted({ name })) await photograph(app.page, language, name)
      // `photograph` leaves the page at the larger size, and the next step is to start from the
      // smaller.
      await app.page.setViewportSize(SIZES[0]!)
    }
    await app.quit()
  } finally {
    providers.stop()
  }
}

async function photographMailbox(language: Language): Promise<void> {
  const { mailbox, env } = await startMailbox()
  try {
    // `speaking` is spread last, so its LANG wins over one from the mailbox.
    const app = await startApplication({ home: mailboxHome(), env: { ...env, ...speaking(language) } })
    for (const { name, act } of MAILBOX) {
      await act(app.page, translator(language), mailbox)
      if (isWanted({ name })) await photograph(app.page, language, name)
    }
    await app.quit()
  } finally {
    mailbox.stop()
  }
}

/**
 * Turns the browser's form of a locale into the one that LANG takes: `fr-FR` becomes
 * `fr_FR.UTF-8`.
 */
function speaking(language: Language): { LANG: string } {
  return { LANG: `${LOCALES[language].replace('-', '_')}.UTF-8` }
}

async function photograph(page: Page, language: Language, name: string): Promise<void> {
  // The same state is resized and not played again: `dossier` in French gives
  // `fr/dossier-1280.png` and `fr/dossier-1920.png`.
  for (const size of SIZES) {
    await page.setViewportSize(size)
    // What has just been asked for is on its way: a view that loads, a list that settles.
    await page.waitForTimeout(300)
    // Text drawn before its font has loaded would appear in another one.
    await page.evaluate(() => document.fonts.ready)
    await page.screenshot({ path: join(folder, language, `${name}-${size.width}.png`) })
  }
}
