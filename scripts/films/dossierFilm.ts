/*
 * Films the first visit to a made-up site, from choosing its folder to asking a question about it.
 * The site is written and the window loaded on the films' day before the camera rolls; `shoot`
 * then plays the acts in order, one to a sentence. Acts share one window, so each begins where the
 * one before left the screen.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { Language } from '../../locales/text.ts'
import { newHome } from '../../scenarios/scenarioApplication.ts'
import { type Folders, shoot } from './camera.ts'
import { day, writeSite } from './filmSite.ts'
import { Studio } from './studio.ts'

/** A site's folder is opened, read, and asked its first question. */
export async function filmDossier(language: Language, folders: Folders): Promise<void> {
  const home = newHome()
  const folder = await writeSite(home, language)
  const studio = await Studio.open(language, { home })
  const { app, t } = studio
  const { page } = app
  const feed = page.locator('.feed')
  // Has to match the name of the Word file that `writeSite` makes in the same language.
  const visit = feed.getByText(language === 'fr' ? 'Visite du bâtiment B' : 'Visit to building B')
  await studio.beginDay(day(0))
  await studio.button(t('tutorial.own')).waitFor()
  await studio.glide(720, 500)
  // Laid ready before the click at the end of the first act opens the folder dialog.
  app.desk.answer('zenity', folder)

  await shoot(
    studio,
    'dossier',
    [
      async () => {
        await sleep(1500)
        await studio.point(studio.button(t('tutorial.own')))
        await sleep(1200)
        await studio.click(studio.button(t('tutorial.own')))
      },
      async () => {
        await feed.waitFor()
        // Beside the site's name: on it, a resting pointer opens a tooltip.
        await studio.glide(322, 76)
      },
      async () => {
        await visit.waitFor()
        // Scrolling waits for the indexing to end; a wait in an act lengthens its sentence's time.
        await page.locator('.home-indexing').waitFor({ state: 'hidden' })
        await studio.glide(296, 480)
        await studio.wheel(3)
        await sleep(900)
        await studio.wheel(-3)
      },
      async () => {
        await studio.click(visit)
        await sleep(1800)
        await studio.point(page.locator('article.piece header button').first())
      },
      async () => {
        await studio.click(studio.rail('register'))
        await sleep(1500)
        // 1.1 of the width puts the pointer just right of the words, leaving them readable.
        await studio.point(page.locator('#action-A-014').getByText('A-014'), 1.1)
      },
      async () => {
        await studio.click(studio.rail('dossier'))
        await studio.click(page.getByRole('textbox', { name: t('dossier.ask.label') }), 0.9)
        await studio.type(language === 'fr' ? 'Quand sont livrées les fenêtres ?' : 'When are the windows delivered?')
        await studio.click(studio.button(t('dossier.ask.submit')))
        await page.locator('.worksheet-foot').waitFor()
        await studio.glide(985, 330)
        await sleep(2000)
      },
    ],
    folders,
  )
}
