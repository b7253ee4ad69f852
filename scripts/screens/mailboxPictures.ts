/*
 * Prepares a home and a mailbox whose site and mail belong together, then pictures the inbox
 * before and after the two are linked, and the account. The steps follow on from each other in one
 * application.
 */
import type { Page } from 'playwright-core'
import { largeSite } from '../../core/demo/largeSite.ts'
import type { Translate } from '../../locales/text.ts'
import { addSite, newHome, openView } from '../../scenarios/scenarioApplication.ts'
import type { Mailbox } from '../../scenarios/startMailbox.ts'

const folder = 'AAMk/parc='

/** A home whose site bears the name of a folder of the mailbox. */
export function mailboxHome(): string {
  const home = newHome()
  const state = largeSite({ pieces: 0, length: 0, actions: 12, journal: 0 }, 'gqu')
  // The rest of the state is kept; only the site's name is replaced.
  addSite(home, { ...state, site: { ...state.site, name: 'Résidence du Parc' } })
  return home
}

/** The site's mail, one after the other in the application itself, signed in to a mailbox that answers. */
export const MAILBOX: { name: string; act: (page: Page, t: Translate, mailbox: Mailbox) => Promise<unknown> }[] = [
  {
    name: 'mailbox-form',
    async act(page, t, mailbox) {
      mailbox.receive({ folder, subject: 'Cage C', text: 'Nous livrons les acrotères le 24 juillet.' })
      const signed = mailbox.receive({ folder, subject: 'Avenant n°2 signé' })
      // Requests whose path holds this message's id get a 500 and the others no trouble. The id is
      // encoded because it is compared with an encoded path.
      mailbox.trouble = (url) => (url.pathname.includes(encodeURIComponent(signed.id)) ? { status: 500 } : undefined)
      await openView(page, t('shell.rail.inbox'))
      // Being in the document is enough here, visible or not.
      await page.getByText(t('inbox.link.noFolder')).waitFor({ state: 'attached' })
    },
  },
  {
    name: 'mailbox-linked',
    async act(page, t) {
      await page.getByText(t('inbox.link.submit')).click()
      await page.getByRole('heading', { name: 'Cage C' }).waitFor()
      await page.locator('.mailbox-left').waitFor()
    },
  },
  {
    name: 'mailbox-account',
    async act(page, t) {
      await openView(page, t('shell.rail.settings'))
      await page.locator('.settings-anchors').getByText(t('settings.anchors.accounts')).click()
    },
  },
]
