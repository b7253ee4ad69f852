/*
 * Checks that asking for the feedback section scrolls to it twice in a row, the second time with
 * the settings already on screen.
 */
import { expect, test } from 'vitest'
import { play } from '../shell/commands.ts'
import { CurrentView } from '../shell/CurrentView.tsx'
import { seed } from '../store/initialState.ts'
import { replaceState } from '../store/state.ts'
import { render } from '../testing/render.tsx'

test('the menu leads to the feedback each time, also from the settings themselves', async () => {
  const reached: string[] = []
  // Notes the id instead of scrolling. It has to be a plain function, as an arrow function would
  // not receive the element as this.
  Element.prototype.scrollIntoView = function () {
    reached.push(this.id)
  }
  replaceState({ ...seed(), ready: true })
  const { show } = render(null, { live: true })
  for (const times of [1, 2]) {
    await play('feedback')
    show(<CurrentView view="settings" dragging={false} />)
    await expect.poll(() => reached).toEqual(Array(times).fill('settings-feedback'))
  }
})
