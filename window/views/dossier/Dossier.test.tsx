import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getState, replaceState } from '../../store/state.ts'
import { seed } from '../../store/seeds.ts'
import { DossierView, type DossierViewProps } from './Dossier.tsx'

let root: Root
const onBeatDone = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  replaceState(seed())
  onBeatDone.mockClear()
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  vi.useRealTimers()
  document.body.replaceChildren()
})

function show(beat: DossierViewProps['beat'] = null): void {
  const nothing = (): void => {}
  act(() =>
    root.render(
      <DossierView
        active
        beat={beat}
        onBeatDone={onBeatDone}
        onPalette={nothing}
        dragging={false}
        onSettings={nothing}
        onConnectModel={nothing}
        onLiteracy={nothing}
      />,
    ),
  )
}

const wait = (ms: number): void => act(() => void vi.advanceTimersByTime(ms))
const asked = (): string[] => getState().worksheets.map(({ question }) => question)

test('one question at a time: a second one that comes meanwhile is dropped, and still taken', () => {
  show({ id: 'ask', question: 'A-098', n: 1 })
  wait(100)
  show({ id: 'ask', question: 'A-124', n: 2 })
  wait(250)
  expect(asked()).toEqual(['A-098'])
  expect(onBeatDone).toHaveBeenCalledTimes(2)
  act(() => root.unmount())
})

test('a site that is left before its answer asks nothing', () => {
  show({ id: 'ask', question: 'A-098', n: 1 })
  wait(100)
  act(() => root.unmount())
  wait(1000)
  expect(asked()).toEqual([])
})
