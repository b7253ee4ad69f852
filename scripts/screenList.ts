/*
 * Describes pictures as data: a name, perhaps an address, and an act that brings the screen into
 * the state to be shown. Entries of PAGE each start on a fresh page, whereas those of APPLICATION
 * share one running application, so each begins where the one before it ended and their order must
 * be kept. Labels of the interface come from `t`, so that the same steps serve each language. The
 * helpers at the end are steps that several acts share.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import type { Translate } from '../locales/text.ts'
import type { Application } from '../scenarios/scenarioApplication.ts'
import { DOUBTFUL_LIST, KEPT_SITE } from './screens/keptSitePictures.ts'
import { reviewedWorksheet } from './screens/reviewedWorksheet.ts'
import { SCENES } from './screens/scenePictures.ts'
import type { Shot } from './screens/shot.ts'
import { TUTORIAL } from './screens/tutorialPictures.ts'

// Every screen and sheet that `npm run screens` takes pictures of. Add yours here.

/** Each in a new page of an ordinary browser, on the demonstration site. */
export const PAGE: Shot[] = [
  { name: 'dossier' },
  {
    name: 'dossier-citation',
    async act(page, t) {
      await ask(page, t, 'prepare')
      await page.locator('[data-cite-mark="3"]').first().hover()
    },
  },
  {
    name: 'dossier-proposals',
    // One proposal is validated from the top and one ignored from the bottom, so that the picture
    // holds both outcomes.
    async act(page, t) {
      await validateFirstProposal(page, t)
      await page
        .getByRole('button', { name: t('dossier.proposal.ignore') })
        .last()
        .click()
      await page.locator('.worksheet-foot').scrollIntoViewIfNeeded()
    },
  },
  {
    name: 'dossier-reminder',
    async act(page, t) {
      await ask(page, t, 'reminders')
      await page.getByText(t('dossier.proposal.editDraft')).first().click()
      await page.locator('.proposal-letter').scrollIntoViewIfNeeded()
    },
  },
  {
    name: 'dossier-piece',
    async act(page, t) {
      await ask(page, t, 'prepare')
      await page.locator('.citation-piece').nth(2).click()
    },
  },
  { name: 'register', act: rail('shell.rail.register') },
  {
    name: 'register-edit',
    async act(page, t) {
      await rail('shell.rail.register')(page, t)
      const row = page.locator('#action-A-098')
      await row.getByRole('button', { name: t('common.edit') }).click()
      await row.getByLabel(t('register.field.deadline')).fill('21/07/2026')
    },
  },
  {
    name: 'register-stakeholders',
    async act(page, t) {
      await rail('shell.rail.register')(page, t)
      await page.getByRole('button', { name: t('register.stakeholders.add') }).scrollIntoViewIfNeeded()
    },
  },
  { name: 'reports', act: rail('shell.rail.reports') },
  { name: 'inbox', act: rail('shell.rail.inbox') },
  {
    name: 'journal',
    async act(page, t) {
      await validateFirstProposal(page, t)
      await rail('shell.rail.journal')(page, t)
    },
  },
  { name: 'settings', act: rail('shell.rail.settings') },
  ...(['sites', 'accounts', 'firm', 'privacy', 'feedback'] as const).map((section): Shot => ({
    name: `settings-${section}`,
    // For `sites` the picture is `settings-sites` and the button bears the text of
    // `settings.anchors.sites`. `as const` keeps the names literal, so that TypeScript can check
    // the key made from them.
    async act(page, t) {
      await rail('shell.rail.settings')(page, t)
      await anchor(page, t(`settings.anchors.${section}`))
    },
  })),
  { name: 'connect', act: (page, t) => page.getByText(t('firstSteps.model.action'), { exact: true }).click() },
  { name: 'literacy', act: (page, t) => page.getByText(t('literacy.door.action')).click() },
  {
    name: 'settings-update',
    address: '?update=1',
    async act(page, t) {
      await rail('shell.rail.settings')(page, t)
      await page.getByRole('button', { name: t('settings.anchors.about'), exact: true }).click()
    },
  },
  {
    name: 'literacy-end',
    async act(page, t) {
      await page.getByText(t('literacy.door.action')).click()
      await page.locator('.literacy > a').scrollIntoViewIfNeeded()
    },
  },
  { name: 'palette', act: (page) => page.keyboard.press('Control+k') },
  {
    name: 'palette-search',
    // The keyboard types into whatever has the focus, so the palette must be open first. Waiting
    // for A-124 keeps the picture from being taken before the results are in.
    async act(page) {
      await page.keyboard.press('Control+k')
      await page.keyboard.type('menuiseries cage C')
      await page.getByRole('option').getByText('A-124').first().waitFor()
    },
  },
  { name: 'terms', address: '?terms=1' },
  {
    name: 'consent',
    address: '?terms=1&consent=1',
    async act(page, t) {
      await page.getByText(t('terms.accept')).click()
      await page.getByRole('switch').first().click()
    },
  },
  { name: 'release-notes', address: '?notes=1' },
  {
    name: 'notices',
    address: '?update=1',
    async act(page, t) {
      await page.keyboard.press('Control+Shift+R')
      await page.getByLabel(t('shell.rail.openSite')).click()
    },
  },
  ...SCENES,
  { name: 'parts', address: '#parts' },
]

/** One after the other in the application itself, from its first start on. */
export const APPLICATION: { name: string; act?: (app: Application, t: Translate) => Promise<unknown> }[] = [
  { name: 'app-1-terms' },
  { name: 'app-2-consent', act: (app, t) => app.page.getByText(t('terms.accept')).click() },
  { name: 'app-3-tutorial', act: (app, t) => app.page.getByText(t('consent.without')).click() },
  ...TUTORIAL,
  {
    name: 'app-4-own-site',
    // The folder and the answer to the file dialog have to be ready before the click that asks for
    // them. The inbox step below writes into this same folder.
    async act(app, t) {
      const folder = join(app.home, 'Résidence du Parc')
      mkdirSync(folder, { recursive: true })
      app.desk.answer('zenity', folder)
      await app.page.getByLabel(t('shell.rail.openSite')).click()
      await app.page.getByText(t('shell.toast.siteOpened'), { exact: true }).waitFor()
    },
  },
  { name: 'app-5-sheet', act: (app, t) => app.page.getByText(t('dossier.feed.sheet'), { exact: true }).click() },
  {
    name: 'app-6-inbox',
    async act({ home, page }, t) {
      // The blank line ends the mail's headers. The heading awaited is its subject, so the picture
      // is not taken until the application has read the file.
      const mail =
        'From: Léa Roux <lea@etanche.example>\nSubject: Cage C\n\nNous livrons les acrotères le 24 juillet.\n'
      writeFileSync(join(home, 'Résidence du Parc', 'livraison.eml'), mail)
      await rail('shell.rail.inbox')(page, t)
      await page.getByRole('heading', { name: 'Cage C' }).waitFor()
    },
  },
  {
    name: 'app-7-privacy',
    async act({ page }, t) {
      await rail('shell.rail.settings')(page, t)
      await page.getByRole('switch', { name: t('settings.privacy.usage') }).click()
      await anchor(page, t('settings.anchors.privacy'))
    },
  },
  {
    name: 'app-7-settings',
    // The button's name goes on after the dash, so only its beginning is matched. The label enters
    // the pattern unescaped and must hold no character that has a meaning there. The confirmation
    // it opens is left for the next step to click.
    async act({ page }, t) {
      await rail('shell.rail.settings')(page, t)
      await page.getByRole('button', { name: new RegExp(`^${t('lifecycle.archive')} — `) }).click()
    },
  },
  {
    name: 'app-8-archived',
    // Waits for the offer to activate the site again before it leaves the settings, so that the
    // register is pictured in its archived state.
    async act({ page }, t) {
      await page.getByText(t('lifecycle.confirmArchive')).click()
      await page.getByText(t('lifecycle.activate')).waitFor()
      await rail('shell.rail.register')(page, t)
    },
  },
  ...KEPT_SITE,
  { name: 'app-kept-reviewed', act: reviewedWorksheet },
  DOUBTFUL_LIST,
]

/**
 * Returns an act instead of clicking, so that an entry can name it directly or call it among other
 * steps. The search stays inside the navigation, as the same word may stand elsewhere on the page.
 */
function rail(
  label:
    | 'shell.rail.register'
    | 'shell.rail.reports'
    | 'shell.rail.inbox'
    | 'shell.rail.journal'
    | 'shell.rail.settings',
) {
  return (page: Page, t: Translate) =>
    page
      .getByRole('navigation', { name: t('shell.rail.nav') })
      .getByText(t(label), { exact: true })
      .click()
}

/**
 * Takes a text that is already translated, where `rail` takes a key.
 */
function anchor(page: Page, name: string): Promise<void> {
  return page.locator('.settings-anchors').getByRole('button', { name, exact: true }).click()
}

/**
 * Brings up the worksheet itself, so callers need only be in the dossier.
 */
async function validateFirstProposal(page: Page, t: Translate): Promise<void> {
  await ask(page, t, 'prepare')
  await page
    .locator('.proposal')
    .getByRole('button', { name: t('dossier.proposal.validate') })
    .first()
    .click()
}

/**
 * Returns once the worksheet is visible, though its content may still be on its way; the clicks
 * that follow do their own waiting. A worksheet already on the page would end the wait at once.
 */
async function ask(page: Page, t: Translate, id: 'prepare' | 'reminders'): Promise<void> {
  await page.getByRole('button', { name: t(`dossier.ask.workflowLabel.${id}`), exact: true }).click()
  await page.locator('article.worksheet').waitFor()
}
