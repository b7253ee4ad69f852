import { execFile, execFileSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { promisify } from 'node:util'
import type { Locator } from 'playwright-core'
import { type Language, type Translate, translator } from '../../locales/text.ts'
import { type Application, startApplication, type StartOptions } from '../../scenarios/scenarioApplication.ts'
import { Desk } from '../../scenarios/answerDialogs.ts'
import { ownDisplay } from '../../scenarios/display.ts'
import { COORDINATOR } from './filmSite.ts'

/** The screen of 1600 × 1000 shows a window of 1280 × 800, so that its text can be read in a small player. */
const ZOOM = 1.25
const LOCALES: Record<Language, string> = { fr: 'fr_FR.UTF-8', en: 'en_GB.UTF-8' }

/** The real application in full screen, and a hand on its mouse. */
export class Studio {
  readonly app: Application
  readonly display: string
  readonly language: Language
  readonly t: Translate
  #pointer = { x: 900, y: 620 }

  /** The application of a coordinator who has given her name and put off the first steps. */
  static async open(language: Language, start: StartOptions & { home: string }): Promise<Studio> {
    const browser = execFileSync('sh', ['-c', 'command -v chromium'], { encoding: 'utf8' }).trim()
    const switches = `--force-device-scale-factor=${ZOOM} --use-fake-device-for-media-stream`
    const wrapper = join(new Desk(start.home).folder, 'bin', 'chromium')
    writeFileSync(wrapper, `#!/bin/sh\nexec '${browser}' ${switches} "$@"\n`, { mode: 0o755 })
    const app = await startApplication({ ...start, env: { ...start.env, LANG: LOCALES[language] } })
    await app.ask('saveSettings', { firmName: 'Cabinet Vidal', coordinatorName: COORDINATOR })
    await app.page.evaluate(() => {
      localStorage.setItem('quillbeam:first-steps', 'plus-tard')
      localStorage.setItem('quillbeam:first-cr-invitation', 'done')
    })
    await app.page.addInitScript(shiftClock)
    const session = await app.page.context().newCDPSession(app.page)
    const { windowId } = await session.send('Browser.getWindowForTarget')
    await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'fullscreen' } })
    await app.page.waitForFunction(() => innerHeight === screen.height)
    // The browser's own note on how to leave the full screen.
    await sleep(6000)
    return new Studio(app, await ownDisplay(), language)
  }

  private constructor(app: Application, display: string, language: Language) {
    this.app = app
    this.display = display
    this.language = language
    this.t = translator(language)
  }

  /** Loads the window anew, on the morning of a day. */
  async beginDay(day: string): Promise<void> {
    const shift = new Date(`${day}T10:30`).getTime() - Date.now()
    await this.app.page.evaluate((ms) => localStorage.setItem('clock-shift', ms), String(shift))
    await this.app.page.reload()
  }

  button(name: string): Locator {
    return this.app.page.getByRole('button', { name, exact: true }).filter({ visible: true }).first()
  }

  /** A button of the side bar. */
  rail(name: 'dossier' | 'register' | 'reports'): Locator {
    const rail = this.app.page.getByRole('navigation', { name: this.t('shell.rail.nav') })
    return rail.getByText(this.t(`shell.rail.${name}`), { exact: true })
  }

  /** Brings the pointer to an element; `across` is how far along its width. */
  async point(target: Locator, across = 0.5): Promise<void> {
    await this.#show(target)
    const box = (await target.boundingBox())!
    await this.glide(box.x + box.width * across, box.y + box.height * 0.6)
  }

  async click(target: Locator, across = 0.5): Promise<void> {
    await this.point(target, across)
    // A click beside its target fails nowhere else.
    if (!(await target.evaluate((element) => element.matches(':hover')))) await this.point(target, across)
    if (!(await target.evaluate((element) => element.matches(':hover'))))
      throw new Error(`${String(target)} is covered`)
    await this.#xdotool('sleep', '0.15', 'click', '1', 'sleep', '0.2')
  }

  /** Scrolls an element into view as a reader would. */
  async #show(target: Locator): Promise<void> {
    const moved = await target.evaluate((element) => {
      const box = element.getBoundingClientRect()
      if (box.top >= 0 && box.bottom <= innerHeight - 28) return false
      element.scrollIntoView({ block: 'center', behavior: 'smooth' })
      return true
    })
    if (moved) await sleep(900)
  }

  /** To a place of the window, quickly at first and slowly at the end. */
  async glide(x: number, y: number): Promise<void> {
    const from = this.#pointer
    const to = { x: x * ZOOM, y: y * ZOOM }
    const moves = Array.from({ length: 24 }, (_, i) => {
      const part = 1 - (1 - (i + 1) / 24) ** 3
      const at = [from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part]
      return ['mousemove', ...at.map((value) => String(Math.round(value))), 'sleep', '0.02']
    })
    await this.#xdotool(...moves.flat())
    this.#pointer = to
  }

  /** Turns the wheel over what the pointer rests on; negative notches go up. */
  async wheel(notches: number): Promise<void> {
    await this.#xdotool('click', '--repeat', String(Math.abs(notches)), '--delay', '220', notches > 0 ? '5' : '4')
  }

  async type(text: string): Promise<void> {
    await this.app.page.keyboard.type(text, { delay: 35 })
  }

  async #xdotool(...commands: string[]): Promise<void> {
    await promisify(execFile)('xdotool', commands, { env: { ...process.env, DISPLAY: this.display } })
  }
}

/** Runs in the window before its own scripts. */
function shiftClock(): void {
  const shift = Number(localStorage.getItem('clock-shift'))
  const now = Date.now.bind(Date)
  Date.now = () => now() + shift
  globalThis.Date = new Proxy(Date, {
    construct: (Real, given) => Reflect.construct(Real, given.length > 0 ? given : [Date.now()]),
  })
}
