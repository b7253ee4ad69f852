import { afterAll, afterEach, beforeEach, describe, expect, test } from 'vitest'
import { guideTexts } from '../locales/guides.ts'
import { endApplications, filesHolding, newHome, startApplication } from './scenarioApplication.ts'
import { Connector } from './connectByClicks.ts'
import { KEYS, Providers, withProviders } from './startConnected.ts'
import { scriptedModel } from './scriptedModel.ts'

let providers: Providers
// Each test gets its own providers, so the counts of calls below start from nothing.
beforeEach(async () => {
  providers = await Providers.start()
  providers.script = scriptedModel
})
afterEach(() => providers.stop())
afterAll(endApplications)

// The last two columns are texts as the window shows them in that language; the credit, for
// example, has a decimal comma in French and a point in English.
describe.each([
  ['fr', 'fr_FR.UTF-8', '4 traitements activés', '8,50'],
  ['en', 'en_GB.UTF-8', '4 treatments activated', '8.50'],
] as const)('in %s', (language, LANG, fourActivated, credit) => {
  const text = guideTexts[language]
  async function start(home: string, keyStore = true) {
    const app = await startApplication(withProviders(providers, { home, keyStore, env: { LANG } }))
    return { app, user: new Connector(app.page, language) }
  }

  test('a model on this machine is tried and activated, and is still there after a restart', async () => {
    const home = newHome()
    const { app, user } = await start(home, false)
    const { t } = user
    await user.toChoice()
    await user.press('connect.advancedShow')
    await user.openGuide('Ollama')
    await user.press('connect.guide.done')
    await user.paste(providers.localAddress)
    await user.submit()
    await user.sees(t('connect.activation.costOnThisDevice'))
    await user.sees(t('connect.activation.nothingSent'))
    // Reaching the activation screen must not cost a request; the model works for the first time
    // when the demo is pressed below.
    expect(providers.work()).toEqual([])
    await user.press('connect.activation.demo')
    await user.sees(t('connect.proof.after'))
    await user.press('connect.activation.later')
    // Leaving with "later" activated nothing, so the settings still offer to connect, and the
    // activation is reached again without pasting the address a second time.
    await user.press('settings.model.connect')
    await user.press('connect.activation.title')
    await user.press('connect.activation.activate')
    await user.sees(fourActivated)
    await app.quit()

    const next = await start(home, false)
    await next.user.toSettings()
    await next.user.sees(`gemma3:12b · ${t('treatments.place.device')}`)
    await next.user.toChoice(true)
    await next.user.press('connect.advancedShow')
    await next.user.openGuide('Ollama')
    await next.user.sees(t('connect.guide.progress', { done: 1, total: 2 }))
    await next.app.quit()
    // The one try that the user asked for: the fictional site costs nothing more.
    expect(providers.work()).toHaveLength(1)
  })

  test('a key is connected through its guide and removed, then the router by its sign-in', async () => {
    const { app, user } = await start(newHome())
    const { t, page } = user
    await user.toChoice()
    await user.openGuide('Mistral')
    await page.getByRole('link', { name: t('connect.guide.open', { brand: 'Mistral' }) }).click()
    await app.desk.asked('https://console.mistral.ai')
    await page.getByRole('link', { name: t('connect.payer.mail') }).click()
    await app.desk.asked(encodeURIComponent(text('mistral.key.title')))
    for (let step = 1; step <= 4; step += 1) await user.press('connect.guide.done')
    // A key of another provider is recognised before anything is sent, hence the empty list of
    // calls below. The next key, with an `x` too many, gets as far as being denied.
    await user.paste(KEYS.openai)
    await user.submit()
    await user.sees(text('errors.wrong_provider.message', { brand: 'Mistral' }))
    expect(providers.calls).toEqual([])
    await user.paste(`${KEYS.mistral}x`)
    await user.submit()
    await user.sees(text('errors.access_denied.message', { brand: 'Mistral' }))
    providers.obstacles.mistral = 'no pay-as-you-go'
    // The spaces around the key must do no harm, and Enter must submit like the button does.
    await user.paste(` ${KEYS.mistral} `)
    await page.keyboard.press('Enter')
    await page.getByRole('link', { name: text('errors.no_pay_as_you_go.action', { brand: 'Mistral' }) }).click()
    await app.desk.asked('https://admin.mistral.ai/subscription')
    delete providers.obstacles.mistral
    // The form still holds the key from before, so submitting again is enough once the obstacle is
    // gone.
    await user.submit()
    await user.press('connect.activation.activate')
    await user.sees(t('connect.activation.doneToast', { count: 5 }))
    await user.press('settings.model.manage')
    await user.press('connect.manage.try')
    await user.sees(t('connect.proof.reviewedBy', { brand: 'Mistral' }))
    await user.press('connect.manage.remove')
    await user.sees(t('settings.toast.keyRemoved'))

    /** Answers where the router sends the browser once the user has agreed. */
    async function signIn(): Promise<URL> {
      const opened = () => app.desk.calls().filter(({ args }) => args[0]?.includes('openrouter.ai/auth'))
      // Earlier sign-ins stay in the desk's calls, so a new one shows as one more than before: 0
      // becomes 1 for the first, 1 becomes 2 for the second.
      const before = opened().length
      await user.press('connect.openrouter.action')
      await user.press('connect.openrouter.open')
      await expect.poll(() => opened().length).toBe(before + 1)
      return new URL(providers.agree(opened().at(-1)!.args[0]!))
    }
    const exchanges = () => providers.calls.filter(({ service }) => service === 'exchange')

    const cancelled = await signIn()
    await user.press('connect.openrouter.cancel')
    await user.sees(t('connect.openrouter.band'))
    // Cancelling must also stop the local listener that the callback points to. Both outcomes of
    // `fetch` become words, so the poll can go on until the connection fails.
    await expect
      .poll(() =>
        fetch(cancelled.origin).then(
          () => 'listens',
          () => 'closed',
        ),
      )
      .toBe('closed')

    const callback = await signIn()
    // The second callback with the `state` of the cancelled sign-in: it must get status 400,
    // exchange nothing and leave the real sign-in waiting, so that the true callback still
    // succeeds afterwards.
    const forged = new URL(callback)
    forged.searchParams.set('state', cancelled.searchParams.get('state')!)
    expect((await fetch(forged)).status).toBe(400)
    await user.sees(t('connect.openrouter.waiting'))
    expect(exchanges()).toEqual([])
    await fetch(callback)
    await user.sees(credit)
    await user.press('connect.activation.activate')
    await user.sees(`OpenRouter · openai/whisper-large-v3 · ${t('treatments.place.unknown')}`)

    expect(await app.quit()).toBe(0)
    // Looked for after quitting, when the application has written what it keeps: none of the keys
    // may stand readable in its data.
    for (const key of Object.values(KEYS)) expect(filesHolding(app.data, key)).toEqual([])
    expect([providers.faults, exchanges().length]).toEqual([[], 1])
  })
})
