/*
 * Turns the switch on and off again, and checks each time what it shows and what the main part has
 * stored.
 */
import { expect, test } from 'vitest'
import { startMainPart } from '../testing/mainPart.ts'
import { render } from '../testing/render.tsx'
import { startedStore } from '../testing/freshStore.ts'

test('the switch shows what is stored, and turns it over', async () => {
  const main = startMainPart()
  await startedStore()
  // Imported only here, so that the component's module is loaded after the main part and the store
  // have started.
  const { LocalOnly } = await import('./ModelsOnThisMachineOnly.tsx')
  const { host, close } = render(<LocalOnly />, { live: true })

  const shows = (on: boolean) =>
    expect.poll(() => host.querySelector('[role=switch]')?.getAttribute('aria-checked')).toBe(String(on))
  await shows(false)
  for (const on of [true, false]) {
    host.querySelector<HTMLElement>('[role=switch]')!.click()
    await shows(on)
    expect(main.base.getDoc('settings', 'app')).toMatchObject({ localOnly: on })
  }
  close()
  main.stop()
})
