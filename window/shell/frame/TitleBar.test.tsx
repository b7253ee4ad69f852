import { createRoot } from 'react-dom/client'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import page from '../../index.html?raw'
import { TitleBar } from './TitleBar.tsx'

test('the frame that shows before the scripts have run begins as the real one does', () => {
  const beginning = (place: ParentNode) =>
    [...place.querySelector('.title-bar')!.children].slice(0, 3).map((part) => part.outerHTML.replace(/>\s+</g, '><'))
  const drawn = document.createElement('div')
  const bar = <TitleBar native view="tutorial" onPalette={() => {}} onSettings={() => {}} />
  flushSync(() => createRoot(drawn).render(bar))
  expect(beginning(new DOMParser().parseFromString(page, 'text/html'))).toEqual(beginning(drawn))
})
