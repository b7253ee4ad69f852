/*
 * Plays one continuous session in which a model is connected, refused, tried, changed and
 * restricted. Each act starts on the screen where the one before it ended, so a step moved, added
 * or removed changes what the later ones find. The acts work the interface through the Connector,
 * and set up what the providers answer before the press that sends the request.
 */
import type { Application } from '../../scenarios/scenarioApplication.ts'
import type { Connector } from '../../scenarios/connectByClicks.ts'
import { KEYS, type Providers } from '../../scenarios/startConnected.ts'

interface Step {
  name: string
  act: (user: Connector, providers: Providers, app: Application) => Promise<unknown>
}

/**
 * Takes the whole Connector so that it can also serve as an act by itself.
 */
const toEnd = ({ page }: Connector) => page.locator('.connect-foot').scrollIntoViewIfNeeded()

/** The ways to a model, one after the other in the application itself, with providers that answer. */
export const CONNECTION: Step[] = [
  { name: 'model-none', act: (user) => user.toSettings() },
  { name: 'model-entry', act: (user) => user.toChoice() },
  {
    name: 'model-entry-end',
    async act(user) {
      await user.press('connect.advancedShow')
      await toEnd(user)
    },
  },
  {
    name: 'model-technical',
    async act(user) {
      await user.press('connect.manage.technical')
      // The DOM's own scroll puts the panel's top at the top of the view; Playwright's would do
      // nothing if the panel were already in view.
      await user.page.locator('.technical').evaluate((panel) => panel.scrollIntoView())
    },
  },
  {
    name: 'model-guide-ollama',
    async act(user) {
      await user.openGuide('Ollama')
      await user.press('connect.guide.done')
    },
  },
  {
    name: 'model-paste',
    async act(user) {
      await user.press('connect.guide.back')
      await user.press('connect.haveKey')
      // Sixteen times two characters make a key of 32. It is not sent here: the provider and its
      // address are filled in and the form is left open.
      await user.paste('a1'.repeat(16))
      await user.page.getByRole('radio', { name: 'Azure OpenAI' }).click()
      await user.page.getByLabel(user.t('connect.key.endpoint')).fill('https://cabinet.example')
    },
  },
  {
    name: 'model-guide',
    async act(user) {
      await user.press('connect.guide.back')
      await user.openGuide('Mistral')
    },
  },
  {
    name: 'model-guide-limit',
    async act(user) {
      await user.press('connect.guide.done')
      await user.press('connect.guide.done')
      await user.page.getByLabel(user.t('connect.cap.amount')).fill('30')
      await user.press('connect.cap.save')
    },
  },
  {
    name: 'model-key-refused',
    async act(user, providers) {
      // The refusal must be in place before the key is sent. It is lifted once the alert shows,
      // because the next step sends the same key again and has to succeed.
      providers.obstacles.mistral = 'no pay-as-you-go'
      await user.openStep('mistral.test')
      await user.paste(KEYS.mistral)
      await user.submit()
      await user.page.locator('.connect-alert').waitFor()
      delete providers.obstacles.mistral
    },
  },
  {
    name: 'model-activation',
    async act(user) {
      await user.submit()
      await user.sees(user.t('connect.activation.title'))
    },
  },
  {
    name: 'model-saved',
    async act(user) {
      await user.press('connect.activation.later')
      await user.toChoice()
    },
  },
  {
    name: 'model-proof',
    async act(user) {
      await user.press('connect.activation.title')
      await user.press('connect.activation.demo')
      await user.sees(user.t('connect.proof.after'))
    },
  },
  { name: 'model-proof-end', act: toEnd },
  {
    name: 'model-in-service',
    async act(user) {
      await user.press('connect.activation.activate')
      await user.sees(user.t('settings.model.manage'))
    },
  },
  { name: 'model-manage', act: (user) => user.press('settings.model.manage') },
  {
    name: 'model-proof-waiting',
    async act(user, providers) {
      // Held before the press, so that the answer cannot arrive before the waiting is
      // photographed.
      providers.hold()
      await user.press('connect.manage.try')
      await user.sees(user.t('connect.proof.stopWaiting'))
    },
  },
  {
    name: 'model-router',
    async act(user) {
      await user.press('connect.manage.change')
      await user.press('connect.openrouter.action')
    },
  },
  {
    name: 'model-router-waiting',
    async act(user) {
      await user.press('connect.openrouter.open')
      await toEnd(user)
    },
  },
  {
    name: 'model-router-activation',
    async act(user, providers, app) {
      // The step before had the application ask the desktop to open the provider's page. The first
      // argument of that call is the address, and fetching what `agree` makes of it takes the
      // place of a person's consent in a browser.
      await fetch(providers.agree((await app.desk.asked('openrouter.ai/auth')).args[0]!))
      await user.sees(user.t('connect.activation.creditTitle'))
    },
  },
  {
    name: 'model-treatment',
    async act(user) {
      await user.toSettings()
      await user.edit('transcription')
      await user.page.getByRole('radio', { name: 'OpenRouter' }).click()
      await user.treatment('transcription').evaluate((row) => row.scrollIntoView())
    },
  },
  {
    name: 'model-added',
    async act(user) {
      await user.press('treatments.chooseAdd')
      await user.press('connect.haveKey')
      await user.paste(KEYS.openai)
      await user.submit()
      await user.press('treatments.change')
    },
  },
  {
    name: 'model-local-only',
    async act(user) {
      await user.press('treatments.transcription.title')
      // The section must hold a single switch, or Playwright would refuse the click.
      await user.page.locator('#settings-treatments').getByRole('switch').click()
      await user.sees(user.t('treatments.state.blockedLocalOnly'))
    },
  },
  {
    name: 'model-guide-blocked',
    async act(user) {
      // The switch is still as the step before left it, which is what this picture depends on.
      await user.toChoice()
      await user.openGuide('OpenAI')
      await user.openStep('openai.test')
    },
  },
]
