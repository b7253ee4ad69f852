import type { FocusEvent, KeyboardEvent } from 'react'

/**
 * Makes a list one stop of the Tab key, with the arrows leading through it: `<ul {...ONE_STOP}>`. It keeps no account of
 * the rows, so that they may come and go as the list scrolls.
 */
export const ONE_STOP = { onKeyDown, onFocus }

const STEPS: Record<string, number> = {
  ArrowDown: 1,
  ArrowRight: 1,
  ArrowUp: -1,
  ArrowLeft: -1,
  PageDown: 5,
  PageUp: -5,
}

function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
  const { key, currentTarget: list, target } = event
  if (event.altKey || event.ctrlKey || event.metaKey) return
  const items = itemsOf(list)
  const at = items.indexOf(target as HTMLElement)
  if (at < 0) return
  if (key === 'Tab') return passOver(items.toSpliced(at, 1))
  if (key === 'Home' || key === 'End') toEnd(list, key === 'Home' ? 0 : -1)
  else if (key in STEPS) items[Math.max(0, Math.min(items.length - 1, at + STEPS[key]!))]?.focus()
  else return
  event.preventDefault()
}

function itemsOf(list: HTMLElement): HTMLElement[] {
  return [...list.querySelectorAll<HTMLElement>('button:enabled')]
}

/** For the one move that the browser is about to make. */
function passOver(items: HTMLElement[]): void {
  for (const item of items) item.tabIndex = -1
  setTimeout(() => items.forEach((item) => item.removeAttribute('tabindex')))
}

/** A long list draws its first or last row only once it has been scrolled there. */
function toEnd(list: HTMLElement, end: 0 | -1): void {
  if (list.scrollHeight <= list.clientHeight) return itemsOf(list).at(end)?.focus()
  list.scrollTop = end === 0 ? 0 : list.scrollHeight
  requestAnimationFrame(() => requestAnimationFrame(() => itemsOf(list).at(end)?.focus()))
}

const lastFocused = new WeakMap<HTMLElement, HTMLElement>()
let tabbing = false
addEventListener('keydown', ({ key }) => (tabbing = key === 'Tab'), true)
addEventListener('keyup', () => (tabbing = false), true)
addEventListener('pointerdown', () => (tabbing = false), true)

/** Tab enters a list where it was left, else at what is chosen in it. */
function onFocus({ currentTarget: list, target, relatedTarget }: FocusEvent<HTMLElement>): void {
  const left = lastFocused.get(list)
  const entry = left?.isConnected ? left : list.querySelector<HTMLElement>('[aria-current], [aria-pressed="true"]')
  lastFocused.set(list, target)
  if (tabbing && !list.contains(relatedTarget) && entry && entry !== target) entry.focus()
}
