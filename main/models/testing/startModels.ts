import { mkdtempSync, realpathSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ModelKind } from '../../../core/models/providers.ts'
import type { Treatment } from '../../../core/models/treatments.ts'
import type { Shell } from '../../../desktop/shell.ts'
import { Base, ENCRYPTION_NONE } from '../../app/database.ts'
import { base, setEngine } from '../../app/engine.ts'
import { startJournal } from '../../app/log.ts'
import { setShell } from '../../app/runningShell.ts'
import { Sites } from '../../app/sites.ts'
import { applyActivation, planActivation } from '../saveNewConnection.ts'
import { activateProposed } from '../activateOrRemoveConnections.ts'
import { connect } from '../findProviderModels.ts'
import { startUsage, stopUsage } from '../usage/usage.ts'
import { detour } from './detour.ts'
import { Providers } from './standInProviders.ts'

// Models for a test of the main part.
//
//   const models = await startModels()                 an engine of its own, the providers, the usage register
//   await models.activate('openai', ['report'])        all that the provider can serve, unless some are named
//   models.providers.script = …
//   models.stop()
//
// A test that has an engine already takes `reachProviders()` and `activate(providers, …)`. Without a key store only
// "ollama" can be connected.

export interface Models {
  home: string
  base: Base
  journal: string
  providers: Providers
  /** What stands for the system. */
  desk: { keyStore: boolean; openAddress: (address: string) => Promise<void> }
  activate(kind?: ModelKind, treatments?: Treatment[]): Promise<void>
  stop(): void
}

export async function startModels(): Promise<Models> {
  const home = realpathSync(mkdtempSync(join(tmpdir(), 'quillbeam-models-')))
  const opened = Base.open(':memory:', ENCRYPTION_NONE)
  const desk = { keyStore: true, openAddress: async (_address: string) => {} }
  setShell({
    locale: 'fr-FR',
    folder: (which: string) => join(home, which),
    desk: { vault: { available: () => desk.keyStore }, openAddress: (address: string) => desk.openAddress(address) },
  } as unknown as Shell)
  setEngine({ base: opened, sites: new Sites(opened, () => {}) })
  const journal = startJournal(join(home, 'logs'))
  startUsage(join(home, 'usage.db'))
  const { providers, stop } = await reachProviders()
  return {
    home,
    base: opened,
    journal,
    providers,
    desk,
    activate: (kind, treatments) => activate(providers, kind, treatments),
    stop() {
      stop()
      stopUsage()
      setEngine(null)
      opened.close()
      rmSync(home, { recursive: true })
    },
  }
}

/** Starts the providers and leads this process's requests to them. */
export async function reachProviders(): Promise<{ providers: Providers; stop: () => void }> {
  const providers = await Providers.start()
  for (const name of ['HTTPS_PROXY', 'https_proxy']) delete process.env[name]
  const endDetour = detour(providers.port, providers.certificate.cert)
  return {
    providers,
    stop() {
      endDetour()
      providers.stop()
    },
  }
}

/** Connects a provider to the running engine, without the test call. Treatments that are not named stay proposed. */
export async function activate(
  providers: Providers,
  kind: ModelKind = 'ollama',
  treatments?: Treatment[],
): Promise<void> {
  const [text, endpoint, expectedProvider] = providers.pasted(kind)
  const now = new Date().toISOString()
  const plan = planActivation(base(), await connect({ text, endpoint, expectedProvider }), true, now)
  const saved = plan.ok ? applyActivation(base(), plan, now, true) : plan
  if (!saved.ok) throw new Error(saved.code)
  const chosen = saved.outcome.proposed.filter(({ treatment }) => treatments?.includes(treatment) ?? true)
  if (treatments && chosen.length < treatments.length) throw new Error(`${kind} was not proposed for all of them`)
  const reviewed = Object.fromEntries(chosen.map(({ treatment, revision }) => [treatment, revision]))
  if (chosen.length > 0) activateProposed(base(), reviewed, now)
}
