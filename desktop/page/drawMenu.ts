/*
 * Keeps the menu's items as they come from the main part, draws them as a bar in a popover, and
 * turns keys and pointer presses into 'desktop:command' messages carrying an item's number. One
 * variable, open, says what is shown: key and pointer handlers replace it, and draw rebuilds the
 * whole bar from it. Key presses go first to the open menu, then to the accelerators, and last to
 * a filter that cancels the browser's own shortcuts. The key listeners sit in the window's capture
 * phase, ahead of those the page puts on its elements.
 */
import type { Transport } from './connectPage.ts'

/** An item as it is drawn: what it does lies in the main part, under its number. */
export interface DrawnItem {
  id: number
  label: string
  accelerator: string
  /** The browser obeys these keys by itself, where the focus is. */
  native: boolean
  separator: boolean
  enabled: boolean
  items: DrawnItem[]
}

/**
 * The application menu. It shows at the top of the page on Alt or F10 and never takes the focus, so that "Copy" knows
 * what to copy. Its accelerators are taken before the page sees them: a command is given once.
 */
export function drawMenu(transport: Transport): void {
  const mac = transport.platform === 'darwin'
  let menus: DrawnItem[] = []
  let commands = new Map<string, DrawnItem>()
  // Null while closed. An item of -1 means that a title is open with no row chosen.
  let open: { menu: number; item: number } | null = null
  let altAlone = false
  let host: HTMLElement | null = null

  transport.listen('desktop:menu', (payload) => {
    menus = payload as DrawnItem[]
    const all = menus.flatMap((menu) => menu.items)
    commands = new Map(all.filter((item) => item.accelerator).map((item) => [combination(item.accelerator), item]))
    if (open) draw()
  })

  /** "CmdOrCtrl+Shift+I" and the key event that it stands for become the same text. */
  function combination(accelerator: string): string {
    const parts = accelerator
      .replace('CmdOrCtrl', mac ? 'Meta' : 'Control')
      .replace('Cmd', 'Meta')
      .split('+')
    const key = (parts.pop() || '+').replace(/^Plus$/, '+').toLowerCase()
    // Off the Mac, "CmdOrCtrl+Shift+I" becomes "Control Shift i". Sorting the modifiers gives Alt,
    // Control, Meta, Shift, the order in which pressed lists them; the two must agree.
    return [...parts.map((part) => part.replace('Ctrl', 'Control')).toSorted(), key].join(' ')
  }
  function pressed(event: KeyboardEvent, key: string): string {
    const held = [event.altKey && 'Alt', event.ctrlKey && 'Control', event.metaKey && 'Meta', event.shiftKey && 'Shift']
    return [...held.filter(Boolean), key].join(' ')
  }
  /** A digit is where it is printed, even where it takes Shift to type one; "+" takes Shift on some keyboards. */
  function commandOf(event: KeyboardEvent): DrawnItem | undefined {
    // The key's place gives the digit: on a French keyboard, Ctrl with the key that types & has
    // the code Digit1, so the second lookup tries "Control 1".
    const digit = /^(?:Digit|Numpad)(\d)$/.exec(event.code)?.[1]
    const key = event.key.toLowerCase()
    return (
      commands.get(pressed(event, key)) ??
      commands.get(pressed(event, digit ?? key)) ??
      (['+', '='].includes(key) ? commands.get(`${mac ? 'Meta' : 'Control'} +`) : undefined)
    )
  }

  /** What a page in a browser would do with these has no place in an application. */
  function isBrowserKey(event: KeyboardEvent): boolean {
    if (/^(F\d+|Browser.+)$/.test(event.key)) return true
    if (event.altKey && /^(Arrow(Left|Right)|Home)$/.test(event.key)) return true
    if (event.shiftKey && event.key === 'Escape') return true
    if (!(mac ? event.metaKey : event.ctrlKey)) return false
    if (event.shiftKey && event.key === 'Delete') return true
    const editing = /^(Arrow.*|Home|End|Backspace|Delete|Enter|Control|Shift|Alt|Meta|Insert)$/
    // With Ctrl held, P is cancelled while C is left to the page; with Shift as well, C is
    // cancelled, but Z and V are left for redo and plain pasting.
    return (
      !editing.test(event.key) && !(/^[acvxyz]$/i.test(event.key) && (!event.shiftKey || /^[zv]$/i.test(event.key)))
    )
  }

  addEventListener(
    'keydown',
    (event) => {
      // Another key pressed before Alt is released clears this, and so does the repeat of a held
      // Alt: only a short press alone opens the menu.
      altAlone = event.key === 'Alt' && !event.repeat && !mac
      if (event.key === 'Alt' && !mac) return event.preventDefault()
      if (event.key === 'F10' && !event.shiftKey) {
        take(event)
        return toggle()
      }
      if (open && moveInMenu(event.key)) return take(event)
      // AltGr may report itself as Ctrl and Alt together; a character typed with it must not give
      // a command.
      if (event.getModifierState('AltGraph')) return
      const command = commandOf(event)
      if (command?.native) return
      if (command) {
        take(event)
        // A repeated key or a disabled item does nothing, but the key has been taken already, so
        // neither page nor browser acts on it.
        if (!event.repeat && command.enabled) choose(command)
      } else if (isBrowserKey(event)) {
        event.preventDefault()
      }
    },
    true,
  )
  addEventListener(
    'keyup',
    (event) => {
      if (event.key !== 'Alt' || !altAlone) return
      take(event)
      toggle()
    },
    true,
  )
  // Alt may only have been held to change windows.
  addEventListener('blur', () => {
    altAlone = false
    close()
  })
  addEventListener(
    'pointerdown',
    (event) => {
      altAlone = false
      // Events from inside the shadow root reach the window with the host in their path, so a
      // press on the menu itself does not close it.
      if (open && host && !event.composedPath().includes(host)) close()
    },
    true,
  )

  function take(event: Event): void {
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  function toggle(): void {
    altAlone = false
    if (open || menus.length === 0) return close()
    open = { menu: 0, item: -1 }
    draw()
  }

  function close(): void {
    open = null
    host?.remove()
    host = null
  }

  function choose(item: DrawnItem): void {
    close()
    transport.send('desktop:command', item.id)
  }

  function moveInMenu(key: string): boolean {
    if (!open) return false
    const { menu } = open
    const items = menus[menu]?.items ?? []
    const step = (from: number, by: number): number => {
      // At most one round, passing over separators. With a separator at 1 of three items, down
      // from 0 gives 2; down from -1 gives 0. Without a row to stand on, the choice stays.
      for (let tries = 0, at = from; tries < items.length; tries++) {
        at = (at + by + items.length) % items.length
        if (!items[at]?.separator) return at
      }
      return from
    }
    const item = items[open.item]
    // Returning false hands the key on to the accelerators. Tab is swallowed, and so are Enter and
    // space when no enabled row is chosen.
    if (key === 'Escape') close()
    else if (key === 'ArrowRight') open = { menu: (menu + 1) % menus.length, item: -1 }
    else if (key === 'ArrowLeft') open = { menu: (menu - 1 + menus.length) % menus.length, item: -1 }
    else if (key === 'ArrowDown') open = { menu, item: step(open.item, 1) }
    else if (key === 'ArrowUp') open = { menu, item: step(Math.max(open.item, 0), -1) }
    else if ((key === 'Enter' || key === ' ') && item?.enabled) choose(item)
    else if (key !== 'Tab' && key !== 'Enter' && key !== ' ') return false
    if (open) draw()
    return true
  }

  function draw(): void {
    // The host lives from opening to closing, and redraws only replace its content. It has to be
    // in the document before showPopover, which throws otherwise.
    if (!host) {
      host = document.createElement('div')
      host.popover = 'manual'
      host.style.cssText = 'all: initial; position: fixed; inset: 0 0 auto 0; width: 100%'
      const root = host.attachShadow({ mode: 'open' })
      root.adoptedStyleSheets = [styles()]
      document.documentElement.append(host)
      host.showPopover()
    }
    const bar = document.createElement('div')
    bar.setAttribute('role', 'menubar')
    bar.append(...menus.map(drawTitle))
    host.shadowRoot?.replaceChildren(bar)
  }

  function drawTitle(menu: DrawnItem, index: number): HTMLElement {
    const title = element('div', 'title', menu.label)
    title.setAttribute('role', 'menuitem')
    const show = () => {
      open = { menu: index, item: -1 }
      draw()
    }
    title.onpointerdown = (event) => {
      event.preventDefault()
      // Presses on the rows bubble up to the title and must not reset the open menu.
      if (event.target === title) show()
    }
    // A title that is drawn anew below a pointer at rest is entered too.
    title.onpointermove = ({ movementX, movementY }) => {
      // A redraw alone can cause a pointermove with no movement; heeding it would undo a step made
      // with the arrow keys.
      if ((movementX || movementY) && open && open.menu !== index) show()
    }
    if (open?.menu !== index) return title
    title.classList.add('chosen')
    const list = element('div', 'list')
    list.setAttribute('role', 'menu')
    list.append(...menu.items.map(drawItem))
    title.append(list)
    return title
  }

  function drawItem(item: DrawnItem, index: number): HTMLElement {
    if (item.separator) return element('hr', '')
    const row = element('div', open?.item === index ? 'row chosen' : 'row', item.label)
    row.setAttribute('role', 'menuitem')
    row.setAttribute('aria-disabled', String(!item.enabled))
    row.append(element('span', '', shownKeys(item.accelerator)))
    row.onpointerup = () => item.enabled && choose(item)
    return row
  }

  function shownKeys(accelerator: string): string {
    const shift = document.documentElement.lang === 'fr' ? 'Maj' : 'Shift'
    if (!mac) return accelerator.replace('CmdOrCtrl', 'Ctrl').replace('Shift', shift).replace('Plus', '+')
    // On the Mac "CmdOrCtrl+Shift+I" is shown as ⌘⇧I; parts without a sign stay as written.
    const signs: Record<string, string> = { CmdOrCtrl: '⌘', Cmd: '⌘', Ctrl: '⌃', Shift: '⇧', Alt: '⌥', Plus: '+' }
    return accelerator
      .split('+')
      .map((part) => signs[part] ?? part)
      .join('')
  }

  function element(tag: string, className: string, text = ''): HTMLElement {
    const made = document.createElement(tag)
    made.className = className
    made.textContent = text
    return made
  }

  function styles(): CSSStyleSheet {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(`
      [role=menubar] { display: flex; padding: 0 8px; background: #f1eee6; border-bottom: 1px solid #cbc4b4;
        font: 15px/20px 'Source Sans 3', 'Source Sans 3 Variable', sans-serif; color: #1d232b; user-select: none;
        cursor: default }
      .title { position: relative; padding: 6px 12px }
      .title.chosen { background: #fbfaf7 }
      .list { position: absolute; left: -1px; top: 100%; padding: 4px 0; background: #fbfaf7; border: 1px solid #8a8577;
        border-radius: 0 0 3px 3px; box-shadow: 0 18px 48px -12px rgb(29 35 43 / 38%); white-space: nowrap }
      .row { display: flex; justify-content: space-between; gap: 40px; padding: 6px 12px }
      .row span { color: #525963; font-size: 14px }
      .row:hover { background: #f4f1ea }
      .row.chosen { background: #e6edf3; outline: 2px solid #1b4f7c; outline-offset: -2px }
      .row[aria-disabled=true], .row[aria-disabled=true] span { color: #666c74 }
      hr { margin: 4px 0; border: 0; border-top: 1px solid #e2ddd1 }`)
    return sheet
  }
}
