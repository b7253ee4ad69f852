/*
 * Sets up a window for tests that connect a model: a fresh store, the main part behind its bridge
 * and scripted providers, in one process. `startConnecting` builds them in a fixed order and
 * returns the handles of a test. A screen is drawn with `show` or `openPage`, worked by helpers
 * that wait for what they need, and its outcome read from the recorded requests or the store's
 * state.
 */
import { type ReactNode, StrictMode } from 'react'
import { expect, onTestFinished, vi } from 'vitest'
import type { ModelKind } from '../../core/models/providers.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import { type Properties, validate } from '../../main/telemetry/measuredEvents.ts'
import { scriptedModel } from '../../scenarios/scriptedModel.ts'
import { render } from './render.tsx'
import { freshStore } from './freshStore.ts'

/** A window, its main part, and providers that answer. Screens are built twice, as they are in development. */
export async function startConnecting({ keyStore = true } = {}) {
  localStorage.clear()
  const store = await freshStore()
  // Only now: what the main part loads at its first use must find the same modules as the rest of it.
  const { startMainPart } = await import('./mainPart.ts')
  const { serve } = await import('../../main/app/gateway.ts')
  const { setFeatures } = await import('../../main/app/tellFeatures.ts')
  const { analysisRequests } = await import('../../main/analyses/analysisRequests.ts')
  const { modelRequests } = await import('../../main/models/modelRequests.ts')
  const { changeModel } = await import('../../main/models/saveTypedModel.ts')
  const { activate, reachProviders } = await import('../../main/models/testing/startModels.ts')
  const main = startMainPart({ keyStore })
  serve({ ...modelRequests, demoWithModel: analysisRequests.demoWithModel })
  setFeatures({ changeModel })
  const { providers, stop } = await reachProviders()
  providers.script = scriptedModel
  // The main part, its requests and the providers' script are in place by now, so what the store
  // asks while it starts finds an answer.
  await store.initialize()
  const { setSettings } = await import('../store/settings/saveSettings.ts')
  const api = (await import('../store/bridge.ts')).bridge()
  const { host, show: draw, close } = render(null, { live: true })
  // Taken down in the reverse order of building: the screen goes before the providers and the main
  // part that it may still call.
  onTestFinished(() => {
    close()
    stop()
    main.stop()
  })

  // `waitFor` tries again only while the check throws. A check that returns false or undefined
  // counts as met, which is why `find` throws when nothing is shown.
  const until = <Value,>(check: () => Value): Promise<Value> => vi.waitFor(check, { timeout: 60_000, interval: 10 })
  // Gives the first match in document order, leaving out what lies under a `hidden` attribute. An
  // empty text matches every element.
  const shown = <Found extends HTMLElement>(selector: string, text = ''): Found | undefined =>
    [...host.querySelectorAll<Found>(selector)].find(
      (one) => !one.closest('[hidden]') && one.textContent.includes(text),
    )
  const find = <Found extends HTMLElement>(selector: string, text = ''): Promise<Found> =>
    until(
      () => shown<Found>(selector, text) ?? expect.unreachable(`No ${selector} says "${text}" in: ${host.textContent}`),
    )
  const show = (screen: ReactNode): void => draw(<StrictMode>{screen}</StrictMode>)
  // Resolves one timer turn later, which leaves React room to draw after an event.
  const drawn = (): Promise<void> => new Promise((resolve) => setTimeout(resolve))

  return {
    main,
    providers,
    store,
    api,
    host,
    setSettings,
    until,
    shown,
    find,
    show,
    // With `*` the first match is the outermost element that contains the text, so this tells that
    // a text is shown rather than where.
    sees: (text: string) => find('*', text),
    /** A button, or the label of a choice, as soon as it can be pressed. */
    async press(text: string, within = '') {
      // For a label the click goes to the input inside it, if there is one; a button is clicked
      // itself.
      const control = await find(`${within} button:not(:disabled), ${within} label`, text)
      ;(control.querySelector('input') ?? control).click()
      await drawn()
    },
    async type(label: string, text: string) {
      const field = (await find('label.field', label)).querySelector('input')!
      // React puts a setter of its own on the input to remember the last value. Going through the
      // prototype's setter passes it by, so the event below counts as a change.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, text)
      field.dispatchEvent(new Event('input', { bubbles: true }))
      await drawn()
      return field
    },
    async escape(from: EventTarget = document.body) {
      from.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
      await drawn()
    },
    /** Treatments that are not named stay proposed. */
    async inService(kind: ModelKind, treatments?: Treatment[]) {
      await activate(providers, kind, treatments)
      await setSettings({})
    },
    async openPage(forTreatment?: Treatment) {
      const { ConnectModelView } = await import('../connect/ConnectModel.tsx')
      show(
        <ConnectModelView api={api} entry="settings" forTreatment={forTreatment} onClose={() => show(<p>Fermé</p>)} />,
      )
      await find('h1')
    },
    /** "model_guide_paused key later": each event with the values of its properties, which the catalogue must accept. */
    events: () =>
      main.asked
        .filter(({ name }) => name === 'trackUi')
        .map(({ args }) => {
          const [event, properties] = args as [string, Properties | undefined]
          expect(validate(event, properties)).toMatchObject({ ok: true })
          return [event, ...Object.values(properties ?? {})].join(' ')
        }),
    // The last toast in the list, as title and detail. With no toast at all this is just the
    // separator.
    notice: () => [store.getState().toasts.at(-1)?.title, store.getState().toasts.at(-1)?.detail].join(' | '),
    states: () => Object.values(store.getState().settings.routing!.assignments).map(({ state }) => state),
  }
}

export type Connecting = Awaited<ReturnType<typeof startConnecting>>
