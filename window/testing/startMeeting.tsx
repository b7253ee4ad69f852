/*
 * Sets up a whole report screen for one test: a main part with prepared answers, a store that has
 * visited a site, and the live form drawn from that store's draft. The order matters: routing and
 * answers are in place before the store visits the site, and the draft is opened and dated before
 * the screen is rendered. The helpers handed back work on the rendered page, or read the store and
 * the requests that the main part has noted. Cleanup is registered with the running test, so
 * startMeeting has to be called inside one.
 */
import { onTestFinished, vi } from 'vitest'
import type { ReportExtraction } from '../../core/reports/draftFromMeeting.ts'
import { anAction, aStakeholder } from '../../core/worksheets/testSite.ts'
import { serve } from '../../main/app/gateway.ts'
import { reportRequests } from '../../main/reports/reportRequests.ts'
import { startMainPart } from './mainPart.ts'
import { render } from './render.tsx'
import { routed } from './routedModel.ts'
import { storeAfterVisiting } from './freshStore.ts'

export const NOTES = 'Paul Petit : je pose la porte pour le 24 juillet.'

/**
 * One action is new and names its owner, the other points by `actionRef` at A-001, which
 * startMeeting puts in the register with the deadline 2026-07-10. The extraction gives 2026-10-15
 * for it, so the two dates differ.
 */
export const EXTRACTION: ReportExtraction = {
  language: 'fr',
  summary: 'Le gros œuvre avance.',
  attendees: [{ name: 'Paul Petit' }],
  decisions: [{ description: 'Teinte retenue', context: 'après essai' }],
  actionItems: [
    { description: 'Poser la porte', owner: 'Entreprise GO', deadline: '2026-07-24' },
    { description: 'Garde-corps', actionRef: 'A-001', deadline: '2026-10-15' },
  ],
  blockers: [],
  defects: [],
  operationId: 'op-report',
}

/** Two sites, the first one open on a new report. What lies beyond this machine, and the printer, answer through `instead`. */
export async function startMeeting() {
  const main = startMainPart()
  serve(reportRequests)
  const [other, site] = [main.addSite('Gare'), main.addSite('Parc')]
  const routing = routed(
    'openai',
    'whisper-1',
    'active',
    'transcription',
    routed('mistral', 'large', 'active', 'report'),
  )
  main.base.putDoc('settings', 'app', null, { routing })
  Object.assign(main.instead, {
    requestMicrophone: () => true,
    transcribe: (_: string, path: string) => ({ text: `Dit dans ${path}`, operationId: `op-${path}` }),
    extractReport: () => EXTRACTION,
    printReport: ({ dir }: { dir: string }) => `${dir}/Comptes-rendus/PAR-001.pdf`,
    sendMail: () => true,
    composeMail: () => true,
  })
  const store = await storeAfterVisiting(site)
  // Takes urgency and daysRemaining off the sample before it enters the state, so the stored
  // action carries neither figure.
  store.set((state) => {
    const {
      urgency: _,
      daysRemaining: __,
      ...action
    } = anAction('A-001', { openedInReport: 0, deadline: '2026-07-10' })
    state.actions = [action]
    state.stakeholders = [aStakeholder('GO', { email: 'go@rozec.example' })]
    state.site = { ...state.site, clientEmail: 'moa@penhoat.example' }
  })
  store.openReportDraft()
  store.updateReportDraft(site.id, { date: '2026-09-03' })

  // Loaded after the store exists: if the module registry is reset on the way there, a static
  // import would leave the screen bound to an earlier copy of the store's modules.
  const { NewReport } = await import('../reports/NewReport.tsx')
  function Screen() {
    const draft = store.useDesk((state) => state.reportDraft)
    // Closing and issuing both clear the draft; Screen then finds none and draws nothing.
    const leave = (): void => store.clearReportDraft(site.id)
    return draft && <NewReport draft={draft} onSettings={() => {}} onClose={leave} onIssued={leave} />
  }
  const { host, close } = render(<Screen />, { live: true })
  onTestFinished(() => {
    close()
    main.stop()
  })

  // Matches the start of the text and takes the first such button in document order, or undefined.
  const button = (text: string) => [...host.querySelectorAll('button')].find((one) => one.textContent.startsWith(text))
  return {
    main,
    store,
    site,
    other,
    host,
    button,
    draft: () => store.readReportDraft(site.id)!,
    asked: (name: string) => main.asked.filter((request) => request.name === name).map(({ args }) => args as any[]),
    notices: () => store.getState().toasts.map(({ title, detail }) => `${title}: ${detail}`),
    shows: (text: string) =>
      until(
        () => host.textContent.includes(text),
        () => `"${text}" in: ${host.textContent}`,
      ),
    // Waits until the button is there and enabled; the mere presence of `aria-disabled` counts as
    // disabled, whatever its value. The button is looked up again for the click, as a render may
    // have replaced it.
    async press(text: string): Promise<void> {
      await until(
        () => button(text)?.matches(':not(:disabled, [aria-disabled])'),
        () => `the button "${text}" in: ${host.textContent}`,
      )
      button(text)!.click()
    },
    async type(name: string, text: string): Promise<void> {
      const find = () => host.querySelector<HTMLInputElement>(`:is(input, textarea)[aria-label="${name}"]`)
      await until(find, () => `the field "${name}"`)
      const field = find()!
      // React keeps track of `value` on the element itself. The prototype's setter goes round
      // that, so the input event that follows counts as a change; taking it from the field's own
      // prototype serves inputs and textareas alike.
      Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')!.set!.call(field, text)
      field.dispatchEvent(new Event('input', { bubbles: true }))
      // React hears `onBlur` through focusout, which bubbles where blur does not.
      field.dispatchEvent(new Event('focusout', { bubbles: true }))
    },
  }
}

export type Meeting = Awaited<ReturnType<typeof startMeeting>>

/**
 * Tries again every 5 ms for up to a minute. `what` is a function so that the message shows the
 * page as it stood at the failed look, not at the start of the wait.
 */
function until(found: () => unknown, what: () => string): Promise<void> {
  const look = (): void => {
    if (!found()) throw new Error(`Not there: ${what()}`)
  }
  return vi.waitFor(look, { timeout: 60_000, interval: 5 })
}
