import type { MouseEvent } from 'react'

/**
 * Takes quick presses of the mouse for one, and a key that is held down too. What was pressed may have gone, and by then
 * something else stands in its place. So the rest of a double click presses nothing at all, and leaves the keyboard where
 * the first press has led.
 */
export function pressOnce(): void {
  // The browser counts the presses in one place; a key that presses a button counts as none.
  let first: EventTarget | null = null
  addEventListener(
    'mousedown',
    (event) => {
      if (event.detail < 2) first = event.target
      // A double click on a text selects a word.
      else if (!isText(first)) event.preventDefault()
    },
    true,
  )
  addEventListener(
    'click',
    (event) => {
      // A film fills the screen at a double click, and goes on or stands still as before.
      if (event.detail < 2 || event.target instanceof HTMLVideoElement) return
      event.stopPropagation()
      // A fold would still open, a box be ticked, and a form be sent.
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

/** Whether a press only selects text there, or sets the cursor. */
function isText(target: EventTarget | null): boolean {
  if (!(target instanceof Element) || !target.isConnected) return false
  return target.matches('input, select, textarea') || !target.closest('a, button, label, summary')
}

/** Whether a press on the ground behind a sheet is meant to close it. The rest of a double click that opened it isn't. */
export function pressedBeside({ target, currentTarget, detail }: MouseEvent): boolean {
  return target === currentTarget && detail < 2
}
