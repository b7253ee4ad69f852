/*
 * Compares the first three children of the title bar in the static page with those React renders.
 * Whitespace between tags is removed first, as the page may be indented and React's output is not.
 */
import { expect, test } from 'vitest'
import page from '../../index.html?raw'
import { render } from '../../testing/render.tsx'
import { TitleBar } from './TitleBar.tsx'

test('the frame that shows before the scripts have run begins as the real one does', () => {
  const beginning = (place: ParentNode) =>
    [...place.querySelector('.title-bar')!.children].slice(0, 3).map((part) => part.outerHTML.replace(/>\s+</g, '><'))
  const { host } = render(<TitleBar native view="tutorial" />)
  expect(beginning(new DOMParser().parseFromString(page, 'text/html'))).toEqual(beginning(host))
})
