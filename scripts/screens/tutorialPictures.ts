/*
 * Walks through the tutorial on one page and names a picture for each stop. The steps hold no
 * state of their own: each starts from what the one before left on the page, so they must run in
 * the listed order and none can be left out. Most go through one helper, which clicks a translated
 * button and waits for what it should bring up.
 */
import type { Translate } from '../../locales/text.ts'
import type { Application } from '../../scenarios/scenarioApplication.ts'

type Button = 'start' | 'source' | 'video' | 'prepared' | 'goToOwner' | 'export' | 'openPdf'

/** The tutorial from its start to the opened PDF, one step after the other. */
export const TUTORIAL: { name: string; act: (app: Application, t: Translate) => Promise<unknown> }[] = [
  { name: 'tutorial-1-folder', act: (app, t) => press(app, t, 'start', '.tutorial-guide') },
  { name: 'tutorial-2-ways', act: (app, t) => press(app, t, 'source', '.tutorial-ways') },
  {
    name: 'tutorial-3-film',
    async act(app, t) {
      await press(app, t, 'video', '.tutorial-film video')
      await app.page.locator('video').evaluate(async (player: HTMLVideoElement) => {
        // Browsers may refuse to play a film with sound unasked. Playing for a moment after the
        // jump to second 3 lets a frame appear before the pause.
        player.muted = true
        player.currentTime = 3
        await player.play()
        player.pause()
      })
    },
  },
  {
    name: 'tutorial-4-draft',
    async act(app, t) {
      // The film is still open from the step before: the same button now leads back to the choice
      // of ways.
      await press(app, t, 'video', '.tutorial-ways')
      await press(app, t, 'prepared', '.report-document')
    },
  },
  {
    name: 'tutorial-5-owner',
    async act(app, t) {
      // The keyboard types into whatever has the focus, so the field must have it first.
      await press(app, t, 'goToOwner', '[data-first-owner]:focus')
      await app.page.keyboard.type('Julien Marceau')
    },
  },
  { name: 'tutorial-6-reviewed', act: (app, t) => app.page.getByLabel(t('tutorial.reviewed')).check() },
  { name: 'tutorial-7-exported', act: (app, t) => press(app, t, 'export', '.tutorial-pdf') },
  { name: 'tutorial-8-done', act: (app, t) => press(app, t, 'openPdf', '.tutorial-pdf h2') },
]

async function press({ page }: Application, t: Translate, button: Button, shown: string): Promise<void> {
  await page.getByRole('button', { name: t(`tutorial.${button}`) }).click()
  // Hidden matches are passed over. Should several be visible, Playwright throws, so the selector
  // must fit one.
  await page.locator(shown).filter({ visible: true }).waitFor()
}
