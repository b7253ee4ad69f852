import { expect, onTestFinished, test } from 'vitest'
import { startMainPart } from '../testing/mainPart.ts'
import { freshStore, storeAfterVisiting } from '../testing/freshStore.ts'
import { render } from '../testing/render.tsx'

test('what the main part tells of a folder before the desk is drawn is heard', async () => {
  const main = startMainPart()
  onTestFinished(() => main.stop())
  const earlier = await storeAfterVisiting(main.addSite('Parc'))
  earlier.set((state) => void (state.lastIndexing = new Date().toISOString()))
  await earlier.persistNow()

  Object.assign(main.instead, {
    updateState: () => ({ outcome: 'unknown' }),
    bulletins: () => [],
    microsoftAccount: () => null,
  })
  let told = 0
  main.instead.watchSite = (siteId: string) => {
    main.tell('onCaughtUp', { siteId })
    // Counts the call and answers true.
    return Boolean(++told)
  }
  await freshStore()
  const { App } = await import('./App.tsx')
  const { isFolderBeingRead } = await import('../store/site/folderProgress.ts')
  const { host } = render(<App />, { live: true })
  await expect.poll(() => host.querySelector('.desk')).not.toBeNull()
  // The folder was watched once, not again when the desk was drawn.
  expect(told).toBe(1)
  // Stays true if the early event went unheard.
  await expect.poll(isFolderBeingRead).toBe(false)
})
