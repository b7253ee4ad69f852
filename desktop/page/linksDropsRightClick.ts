import type { Transport } from './connectPage.ts'

/** What keeps a page from behaving like a page in a browser: its links, its drops, its menu, its size and its closing. */
export function teachManners(transport: Transport, filesName: string): void {
  const page = globalThis as unknown as Record<string, unknown>

  // The main part is asked before the window closes, and stops it here.
  if (transport.mainFrame) addEventListener('beforeunload', (event) => event.preventDefault())

  // A window has no least size of its own here: the main part puts it back.
  let resized: ReturnType<typeof setTimeout> | undefined
  addEventListener('resize', () => {
    clearTimeout(resized)
    const { availWidth, availHeight } = screen
    const size = { width: outerWidth, height: outerHeight, availWidth, availHeight }
    resized = setTimeout(() => transport.send('desktop:size', size), 200)
  })
  addEventListener('focus', () => transport.send('desktop:focus'))

  addEventListener('contextmenu', (event) => event.preventDefault())

  // A link that leads away is told, not followed, unless the page deals with the click itself.
  const follow = (event: MouseEvent): void => {
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement && node.href)
    if (!(link instanceof HTMLAnchorElement)) return
    const newWindow = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey || link.target === '_blank'
    const sameDocument = link.href.split('#')[0] === location.href.split('#')[0]
    if (event.button > 1 || (sameDocument && !newWindow)) return
    event.preventDefault()
    let handled = false
    event.preventDefault = () => void (handled = true)
    setTimeout(() => {
      if (!handled) transport.send('desktop:link', { address: link.href, newWindow })
    })
  }
  addEventListener('click', follow, true)
  addEventListener('auxclick', follow, true)

  // The page asks for the path of a dropped file at once, and only the browser can tell it, in a moment: so the drop
  // waits for the paths and is then played again.
  addEventListener(
    'drop',
    (event) => {
      const files = [...(event.dataTransfer?.files ?? [])]
      if (!event.isTrusted || files.length === 0) return
      event.preventDefault()
      event.stopImmediatePropagation()
      const dataTransfer = new DataTransfer()
      for (const file of files) dataTransfer.items.add(file)
      const { target, clientX, clientY } = event
      const again = new DragEvent('drop', {
        bubbles: true,
        cancelable: true,
        composed: true,
        clientX,
        clientY,
        dataTransfer,
      })
      Object.defineProperty(page, filesName, { value: files, configurable: true })
      void transport
        .request('desktop:paths', files.length)
        .then((paths) => transport.know(files, paths as string[]))
        .catch(() => {})
        .finally(() => {
          delete page[filesName]
          target?.dispatchEvent(again)
        })
    },
    true,
  )
  // A file that misses its place must not replace the page.
  addEventListener('dragover', (event) => event.preventDefault())
  addEventListener('drop', (event) => event.preventDefault())
}
