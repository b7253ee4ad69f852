import { join } from 'node:path'
import type { ModelKind } from '../core/models/providers.ts'
import type { Treatment } from '../core/models/treatments.ts'
import { Providers } from '../main/models/testing/standInProviders.ts'
import { newHome, startApplication, type Application, type StartOptions } from './scenarioApplication.ts'

export * from '../main/models/testing/standInProviders.ts'

// Model providers for a scenario, reached by the unchanged application under their real names:
//
//   const providers = await Providers.start()                              its script answers; stop() it at the end
//   const app = await startConnected(providers, 'openai', { home })        connected, and all its treatments active
//   const app = await startApplication(withProviders(providers, { home }))     nothing connected yet, or a restart
//   await fetch(providers.agree((await app.desk.asked('openrouter.ai/auth')).args[0]))    the router's sign-in

// A session with the desktop's real key store, whose keys lie in the scenario's own home.
const KEY_STORE = [
  'dbus-run-session',
  `--config-file=${join(import.meta.dirname, 'keyStoreSession.conf')}`,
  '--',
  'sh',
  '-c',
  'printf test | gnome-keyring-daemon --unlock --components=secrets >/dev/null && exec "$@"',
  'sh',
]

export function withKeyStore({ home = newHome(), env, under = [], ...rest }: StartOptions = {}): StartOptions {
  const session = { HOME: home, XDG_DATA_HOME: join(home, 'share'), XDG_RUNTIME_DIR: home }
  return { ...rest, home, env: { ...session, ...env }, under: [...KEY_STORE, ...under] }
}

/** The options of a start that reaches the providers, with a key store unless told otherwise. */
export function withProviders(
  providers: Providers,
  { keyStore = true, ...options }: StartOptions & { keyStore?: boolean } = {},
): StartOptions {
  const env = {
    NODE_EXTRA_CA_CERTS: providers.certificate.path,
    NODE_OPTIONS: `--import=${new URL('../main/models/testing/detour.ts', import.meta.url).href}`,
    SERVICES_PORT: String(providers.port),
    HTTPS_PROXY: '',
    https_proxy: '',
    ...options.env,
  }
  return keyStore ? withKeyStore({ ...options, env }) : { ...options, env }
}

/** Starts the application with a provider connected and active, and a window that knows it. */
export async function startConnected(
  providers: Providers,
  kind: ModelKind = 'ollama',
  { treatments, ...options }: StartOptions & { treatments?: Treatment[] } = {},
): Promise<Application> {
  const app = await startApplication(withProviders(providers, { keyStore: kind !== 'ollama', ...options }))
  await connectAndActivate(app, providers, kind, treatments)
  await app.page.reload()
  await app.page.waitForFunction(() => 'quillbeam' in globalThis)
  return app
}

/** By the bridge alone: the window learns of it when it next reads the settings. */
export async function connectAndActivate(
  app: Application,
  providers: Providers,
  kind: ModelKind,
  treatments?: Treatment[],
): Promise<void> {
  const connected = await app.ask('connectModel', ...providers.pasted(kind))
  if (!connected.ok) throw new Error(`${kind} was not connected: ${connected.error}`)
  const chosen = connected.proposed.filter(({ treatment }) => treatments?.includes(treatment) ?? true)
  const reviewed = Object.fromEntries(chosen.map(({ treatment, revision }) => [treatment, revision]))
  const activated = await app.ask('activateModel', reviewed)
  if (!activated.ok) throw new Error(`${kind} was not activated: ${activated.error}`)
}
