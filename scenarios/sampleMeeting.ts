import { existsSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { composeReport } from '../core/reports/draftFromMeeting.ts'
import { addDaysIso } from '../core/dates.ts'
import { DOSSIER } from '../core/demo/demoDossier.ts'
import { largeSite } from '../core/demo/largeSite.ts'
import type { Language } from '../core/siteRecords.ts'
import type { SiteState } from '../core/siteState.ts'
import { findBrowser } from '../desktop/startBrowser.ts'
import { translator } from '../locales/text.ts'
import type { Application } from './scenarioApplication.ts'
import { Desk } from './answerDialogs.ts'
import type { Call } from './startConnected.ts'
import { scriptedModel } from './scriptedModel.ts'

// What the scenarios, the pictures and the measures of meeting reports share.

/** What is said in each ten minutes of a meeting. Nobody speaks in the second. */
const SAID = [
  'Hélène Kerdraon : Le gros œuvre tient le planning, la cage C reste en retard.\nMoussa Diarra : Nous coulerons la dalle du local vélos le 12 mars.',
  '',
  'Stéphane Morvan : Pour A-001, nous livrerons le 20 mars.\nHélène Kerdraon : La teinte gris perle est retenue pour les halls. Une fissure est relevée cage A. Prochaine réunion le 9 mars.',
]

/** A provider's script that hears the parts of that meeting in turn. */
export function hearingTheMeeting(): (call: Call) => unknown {
  let parts = 0
  return (call) => {
    if (call.service === 'transcription') return SAID[parts++ % SAID.length]
    return scriptedModel(call)
  }
}

/** The browser of this home hears a tone in place of a microphone. */
export function addMicrophone(home: string, { printing = true } = {}): void {
  // Without printing, the browser that should print listens and never answers.
  const deaf = printing ? '' : 'case "$*" in *--headless*) exec cat <&3 >/dev/null;; esac\n'
  const script = `#!/bin/sh\n${deaf}exec '${findBrowser()}' --use-fake-device-for-media-stream "$@"\n`
  writeFileSync(join(new Desk(home).folder, 'bin', 'chromium'), script, { mode: 0o755 })
}

/** A site before its first report, with some open actions and one address for each of three companies. */
export function meetingSite(code: string, name: string, actions = 2): SiteState {
  const siteId = code.toLowerCase()
  const made = largeSite({ pieces: 8, length: 200, actions, journal: 0 }, siteId)
  const site = { ...made.site, code, name, clientEmail: '', designerEmail: '' }
  return {
    ...made,
    site,
    sites: [site],
    reports: [],
    pieces: [],
    stakeholders: made.stakeholders.map((one, i) => ({ ...one, email: i < 3 ? `lot${i}@${siteId}.example` : '' })),
    actions: made.actions.map(({ closedInReport: _, ...action }) => ({ ...action, status: 'open', openedInReport: 0 })),
  }
}

/** The site with a draft on its sheet that opens that many actions, some of them as untidy as meetings make them. */
export function withDraft(state: SiteState, opened: number, language: Language = 'fr'): SiteState {
  const { site, firm, pieces, actions, stakeholders, today: date } = state
  const model = DOSSIER.reports[1]!
  const actionItems = Array.from({ length: opened }, (_, i) => {
    const { description: what, owner, tradeCode } = DOSSIER.actions[i % DOSSIER.actions.length]!
    const description = `${what}, logement ${i + 1}`
    const item = { description, owner, trade: tradeCode, deadline: addDaysIso(date, i + 3) }
    if (i % 20 !== 7) return item
    const long = `${description}, voir ${'https://plans.example/'.repeat(5)} ; ${model.summary}`
    return {
      ...item,
      description: long,
      owner: 'Société Armoricaine d’Étanchéité et de Couverture',
      trade: 'ÉTANCHÉITÉ',
    }
  })
  const { summary, attendees, decisions, defects, nextMeeting } = model
  const extraction = { language, summary, attendees, decisions, defects, nextMeeting, blockers: [], actionItems }
  const number = Math.max(0, ...state.reports.map((report) => report.number)) + 1
  const signatory = { name: 'Hélène Kerdraon', title: '' }
  const composition = composeReport({
    site,
    firm,
    pieces,
    extraction,
    actions,
    stakeholders,
    number,
    date,
    sources: [],
    signatory,
  })
  const run = { step: 0, detail: null, error: null, failure: null, transcription: null, recording: null }
  const issue = { frozenReport: null, pdf: null, pdfError: null, sending: { state: 'none', n: 0 } } as const
  const draft = { id: 'b-1', phase: 'sheet', source: null, pastedText: '', date, composition } as const
  return { ...state, reportDraft: { ...draft, ...run, ...issue } }
}

/** What a user does on the screens of a report. */
export function reportScreens({ page, home }: Application, language: Language = 'fr') {
  const t = translator(language)
  const rail = page.getByRole('navigation', { name: t('shell.rail.nav') })
  const press = (name: string) =>
    page
      .getByRole('button', { name: new RegExp(`^${name}`) })
      .first()
      .click()
  /** Ends when the microphone has handed over its next piece of sound. */
  const sound = () => page.evaluate(() => new Promise<void>((heard) => addEventListener('sound', () => heard())))
  return {
    press,
    see: (text: string) => page.getByText(text).first().waitFor(),
    async open(code: string, view: 'reports' | 'register' | 'dossier' = 'reports'): Promise<void> {
      await rail.locator('.rail-list button', { hasText: code }).click()
      await rail.locator('.rail-list [aria-current]', { hasText: code }).waitFor()
      await rail.getByText(t(`shell.rail.${view}`), { exact: true }).click()
    },
    async consent(): Promise<void> {
      await page.evaluate(overhearRecorders)
      await page.getByText(t('report.consent.checkAnnounced')).click()
      await page.getByText(t('report.consent.checkAgreed')).click()
      await press(t('report.consent.confirm'))
      await page.getByText(t('report.source.recordInProgress')).waitFor()
    },
    sound,
    /** Lets the microphone give some sound, then ends the part as its ten minutes do. */
    async endPart(): Promise<void> {
      await sound()
      await page.evaluate(() => dispatchEvent(new Event('part-over')))
    },
    files(site: string, folder: string): string[] {
      const path = join(home, site, folder)
      return existsSync(path) ? readdirSync(path).toSorted() : []
    },
  }
}

/** Runs in the page. Only the sound that was heard counts: moving the clock would make gaps. */
function overhearRecorders(): void {
  const later = globalThis.setTimeout
  globalThis.setTimeout = ((run: () => void, ms?: number) => {
    if (ms === 600_000) addEventListener('part-over', run, { once: true })
    return later(run, ms)
  }) as typeof setTimeout
  const { start } = MediaRecorder.prototype
  let latest: MediaRecorder
  MediaRecorder.prototype.start = function (every) {
    // The last words of a part that has ended are no sound of the next one.
    latest = this
    const tell = ({ data }: BlobEvent) => data.size > 0 && latest === this && dispatchEvent(new Event('sound'))
    this.addEventListener('dataavailable', tell)
    start.call(this, every)
  }
}
