/*
 * Draws lists of several lengths on a faked clock and counts the rows that useFirstRows gives each
 * after so many frames. They share one queue, so the counts show the turns between lists as well
 * as their growth.
 */
import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { render } from '../../testing/render.tsx'
import { useFirstRows } from './firstRows.ts'

function List({ length }: { length: number }) {
  return <p>{useFirstRows(Array.from({ length })).length}</p>
}

test('long lists grow in turn until they are whole, also when one of them goes meanwhile', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const page = render(null)
  // The length serves as key, so a list shown again keeps its rows, and one left out is unmounted.
  const show = (...lengths: number[]) => page.show(lengths.map((n) => <List key={n} length={n} />))
  const after = (frames: number): number[] => {
    for (let frame = 0; frame < frames; frame++) act(() => void vi.advanceTimersToNextFrame())
    return [...page.host.children].map(({ textContent }) => Number(textContent))
  }

  show(12, 100, 50)
  expect(after(0)).toEqual([12, 1, 1])
  // Only one list grows in a frame, by five rows: 1 + 5 = 6.
  expect(after(1)).toEqual([12, 6, 1])
  expect(after(1)).toEqual([12, 6, 6])
  show(12, 50)
  // From 6 rows, nine turns reach 51, enough for 50. The list of 100 has left the queue and costs
  // no frame.
  expect(after(9)).toEqual([12, 50])
  show(30)
  expect(after(6)).toEqual([30])
})
