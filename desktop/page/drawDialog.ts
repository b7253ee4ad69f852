/** What a dialog asks. */
export interface Question {
  title?: string
  message: string
  detail?: string
  buttons: string[]
  defaultId: number
  cancelId: number
}

/**
 * Asks in the page what a dialog of the system would ask, and answers the number of the button. In our window it looks like
 * the rest; a page of its own has none of the window's colours. Where one stands already, the new one takes its place.
 */
export function showQuestion({ title, message, detail, buttons, defaultId, cancelId }: Question): Promise<number> {
  const NAME = 'desktop-question'
  document.getElementById(NAME)?.dispatchEvent(new Event('cancel'))
  const make = (tag: string, style: string, text = '', parent: Element = dialog): HTMLElement => {
    const element = document.createElement(tag)
    element.style.cssText = style
    element.textContent = text
    parent.append(element)
    return element
  }
  const dialog = document.createElement('dialog')
  dialog.id = NAME
  dialog.style.cssText = `box-sizing: border-box; width: min(540px, 100vw); max-height: 100vh; margin: auto; padding: 28px 32px;
    overflow: auto; border: 1px solid var(--edge, #8a8577); border-radius: 3px; background: var(--paper, #fbfaf7);
    color: var(--ink, #1d232b); box-shadow: var(--shadow); font: var(--register-line, 16px/23px system-ui, sans-serif)`
  dialog.setAttribute('role', 'alertdialog')
  dialog.setAttribute('aria-label', message)
  make('strong', 'display: block; font: var(--section-title, 600 19px/26px Georgia, serif)', message)
  // A path or a reason may be one long word.
  if (detail) make('p', 'margin: 12px 0 0; white-space: pre-wrap; overflow-wrap: anywhere', detail)
  const answers = make('div', 'display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 8px; margin-top: 24px')
  const look = `padding: 7px 14px; border: 1px solid var(--rule, #cbc4b4); border-radius: 3px; font: inherit; cursor: pointer;`
  const main = 'background: var(--blue, #1b4f7c); color: #fff'
  const choices = buttons.map((label, id) =>
    make('button', look + (id === defaultId ? main : 'background: #fff; color: inherit'), label, answers),
  )
  if (title && !document.title) document.title = title
  // The page's own keys are not for it.
  for (const key of ['keydown', 'keyup']) dialog.addEventListener(key, (event) => event.stopPropagation())
  document.documentElement.append(dialog)
  dialog.showModal()
  choices[defaultId]?.focus()
  return new Promise((resolve) => {
    const answer = (id: number): void => {
      dialog.remove()
      resolve(id)
    }
    for (const [id, button] of choices.entries()) button.addEventListener('click', () => answer(id))
    dialog.addEventListener('cancel', () => answer(cancelId))
  })
}
