import { TREATMENTS, type Destination, type Evidence, type Treatment, type Versioned } from './treatments.ts'
import { DEFAULT_BASE, type ModelKind } from './providers.ts'
import { diarizes, MODEL_NAMES } from './preferredModels.ts'

// What we know of each provider. Profiles are never stored: a connection and a route name theirs by its reference.

export interface Profile {
  ref: { id: ModelKind; revision: number }
  label: string
  transport: 'openai-compatible' | 'anthropic' | 'azure' | 'ollama'
  endpoint: { mode: 'fixed'; baseUrl: string } | { mode: 'configured'; validation: 'azure' | 'ollama' }
  auth: 'bearer' | 'api-key' | 'none'
  oauth: null | { flow: 'openrouter-pkce' }
  requestPolicy?: typeof OPENROUTER_POLICY
  refuses?: RegExp[]
  /** Its configurations then have no model of their own. */
  userNamedModels?: true
  /** In order of preference. */
  configurations: Configuration[]
}

/** One way of serving one treatment. */
export interface Configuration extends Versioned {
  treatment: Treatment
  model: string
  audioShape?: 'multipart' | 'json-input-audio'
  evidence: Evidence
}

const POLICY_REVISION = '2026-09-18'
const MEASURED = 'docs/MODEL-ROUTING-MEASUREMENT-2026-09-18.md'

/** The router may only hand a request to a host that keeps nothing of it. */
export const OPENROUTER_POLICY = { provider: { zdr: true, data_collection: 'deny' } } as const

export const TEXT_TREATMENTS = TREATMENTS.filter((treatment) => treatment !== 'transcription')

const NOT_ESTABLISHED: Destination = { kind: 'not-established' }

/** The model with which the router's evidence was gathered. Its configurations carry no model in their ids. */
const MEASURED_MODEL = 'openai/gpt-5-mini'

const OPENROUTER_PROFILE: Profile = {
  ref: { id: 'openrouter', revision: 1 },
  label: 'OpenRouter',
  transport: 'openai-compatible',
  endpoint: { mode: 'fixed', baseUrl: DEFAULT_BASE.openrouter },
  auth: 'bearer',
  oauth: { flow: 'openrouter-pkce' },
  requestPolicy: OPENROUTER_POLICY,
  refuses: [/:free$/i],
  configurations: [
    ...MODEL_NAMES.openrouter.text.flatMap((model) =>
      TEXT_TREATMENTS.map((treatment) => {
        const measured = model === MEASURED_MODEL
        return configuration(`openrouter-text-${treatment}${measured ? '' : `-${model}`}`, treatment, model, {
          capability: measured && treatment === 'worksheet' ? 'supported' : 'unknown',
          destination: NOT_ESTABLISHED,
          references: [MEASURED],
        })
      }),
    ),
    {
      ...configuration('openrouter-transcription', 'transcription', MODEL_NAMES.openrouter.audio[0], {
        capability: 'unknown',
        destination: NOT_ESTABLISHED,
        references: [MEASURED],
      }),
      audioShape: 'json-input-audio',
    },
  ],
}

const OPENAI_PROFILE = directProfile('openai', 'OpenAI', 'openai-compatible', 'bearer')
const MISTRAL_PROFILE = directProfile('mistral', 'Mistral', 'openai-compatible', 'bearer', {
  kind: 'declared-eu',
  declaredBy: 'Mistral AI',
})
const ANTHROPIC_PROFILE = directProfile('anthropic', 'Anthropic', 'anthropic', 'api-key')
const AZURE_PROFILE = directProfile('azure', 'Azure OpenAI', 'azure', 'api-key')
export const OLLAMA_PROFILE = directProfile('ollama', 'Un serveur que vous indiquez', 'ollama', 'none')

const PROFILES: readonly Profile[] = [
  OPENROUTER_PROFILE,
  OPENAI_PROFILE,
  MISTRAL_PROFILE,
  ANTHROPIC_PROFILE,
  AZURE_PROFILE,
  OLLAMA_PROFILE,
]

export function profileById(id: string): Profile | null {
  return PROFILES.find(({ ref }) => ref.id === id) ?? null
}

/** The profile that a connection or a route names, unless it has changed since. */
export function profileAt(ref: Versioned | undefined): Profile | null {
  return PROFILES.find((profile) => profile.ref.id === ref?.id && profile.ref.revision === ref.revision) ?? null
}

/** The preferred way of serving a treatment with one of the models that are available. */
export function resolveConfiguration(
  profile: Profile,
  treatment: Treatment,
  available: readonly string[],
): Configuration | null {
  const serves = (one: Configuration): boolean =>
    one.treatment === treatment &&
    available.includes(one.model) &&
    !profile.refuses?.some((pattern) => pattern.test(one.model))
  return profile.configurations.find(serves) ?? null
}

function directProfile(
  id: Exclude<ModelKind, 'openrouter'>,
  label: string,
  transport: Profile['transport'],
  auth: Profile['auth'],
  destination = NOT_ESTABLISHED,
): Profile {
  const profile = { ref: { id, revision: 1 }, label, transport, auth, oauth: null }
  if (id === 'azure' || id === 'ollama') {
    return {
      ...profile,
      endpoint: { mode: 'configured', validation: id },
      userNamedModels: true,
      configurations: TREATMENTS.map((treatment) =>
        configuration(`${id}-${treatment}`, treatment, '', { capability: 'unknown', destination, references: [] }),
      ),
    }
  }
  const serving = (treatment: Treatment, model: string): Configuration =>
    configuration(`${id}-${treatment}-${model}`, treatment, model, {
      capability: 'supported',
      destination,
      references: [],
    })
  const { text, audio } = MODEL_NAMES[id]
  return {
    ...profile,
    endpoint: { mode: 'fixed', baseUrl: DEFAULT_BASE[id] },
    configurations: [
      ...text.flatMap((model) => TEXT_TREATMENTS.map((treatment) => serving(treatment, model))),
      ...audio.map((model) => serving('transcription', model)),
    ],
  }
}

function configuration(
  id: string,
  treatment: Treatment,
  model: string,
  known: Pick<Evidence, 'capability' | 'destination' | 'references'>,
): Configuration {
  const evidence = { revision: POLICY_REVISION, protocolObserved: true, ...known }
  if (treatment !== 'transcription') return { id, revision: 1, treatment, model, evidence }
  const diarization = diarizes(model) ? 'validated' : 'unsupported'
  return { id, revision: 1, treatment, model, audioShape: 'multipart', evidence: { ...evidence, diarization } }
}
