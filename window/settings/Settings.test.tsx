import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { play } from '../shell/commands.ts'
import { CurrentView } from '../shell/CurrentView.tsx'
import { seed } from '../store/seeds.ts'
import { replaceState } from '../store/state.ts'

test('the menu leads to the feedback each time, also from the settings themselves', async () => {
  const reached: string[] = []
  Element.prototype.scrollIntoView = function () {
    reached.push(this.id)
  }
  replaceState({ ...seed(), ready: true })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  for (const times of [1, 2]) {
    await play('feedback')
    root.render(<CurrentView view="settings" dragging={false} onNotes={() => {}} />)
    await expect.poll(() => reached).toEqual(Array(times).fill('settings-feedback'))
  }
  root.unmount()
})
