import type { MouseEvent } from 'react'

/**
 * Takes quick presses of the mouse for one, and a key that is held down too, on every button of the window. What was
 * pressed may have gone, and by then the next row stands in its place.
 */
export function pressOnce(): void {
  addEventListener(
    'click',
    (event) => {
      // The presses in one place are counted; a key that presses a button counts as none.
      if (event.detail < 2 || !isButton(event.target)) return
      event.stopPropagation()
      // A fold would still open, and a form be sent.
      event.preventDefault()
    },
    true,
  )
  addEventListener(
    'keydown',
    (event) => {
      if (event.repeat && event.key === 'Enter' && isButton(event.target)) event.preventDefault()
    },
    true,
  )
}

function isButton(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('button, summary') !== null
}

/** Whether a press on the ground behind a sheet is meant to close it. The rest of a double click that opened it isn't. */
export function pressedBeside({ target, currentTarget, detail }: MouseEvent): boolean {
  return target === currentTarget && detail < 2
}
