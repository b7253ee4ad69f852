import type { GuideErrorRow } from './connectionErrors.ts'
import { GUIDE_PROVIDERS, type GuideProvider, type GuideStepId } from './guideStepNames.ts'
import { revisionOf, VERIFIED_ON } from './guideRevisions.ts'

// How a firm opens its own access at each provider. Every text here is a key of the guides' texts (locales/guides.ts).

export interface Guide {
  provider: GuideProvider
  brand: string
  revision: string
  verifiedOn: string
  depth: 'easy' | 'short'
  summary: string
  footnote: string | null
  home: string
  billingUrl: string | null
  limitsUrl: string | null
  keysUrl: string | null
  preparation: readonly string[]
  alreadyCustomer: { title: string; body: string } | null
  /** The last one is where the key or the address is pasted and tried. */
  steps: GuideStep[]
}

export interface GuideStep {
  id: GuideStepId
  number: string
  title: string
  instruction: string
  expected: string
  confirmation: string
  /** What the place is called in the provider's console. */
  console: string | null
  /** `fallback` tells the way to the same page by hand. */
  link: { url: string; fallback: string } | null
  notes: string[]
  reference: ScreenshotSlot | null
}

interface ScreenshotSlot {
  id: string
  src: string | null
  alt: string
  capturedOn: string | null
}

const PREPARATION = ['lead', 'organisation', 'card', 'invoice', 'bank', 'english', 'noPower'].map(
  (name) => `prepare.${name}`,
)

const MISTRAL_PAGES = {
  home: 'https://console.mistral.ai',
  billingUrl: 'https://admin.mistral.ai/organization/billing',
  limitsUrl: 'https://admin.mistral.ai/organization/workspaces',
  keysUrl: 'https://console.mistral.ai/api-keys',
}
/** Where pay-as-you-go is switched on. */
const MISTRAL_SUBSCRIPTION = 'https://admin.mistral.ai/subscription'
const OPENAI_PAGES = {
  home: 'https://platform.openai.com',
  billingUrl: 'https://platform.openai.com/settings/organization/billing/overview',
  limitsUrl: 'https://platform.openai.com/settings/organization/limits',
  keysUrl: 'https://platform.openai.com/api-keys',
}
const ANTHROPIC_PAGES = {
  home: 'https://platform.claude.com',
  billingUrl: 'https://platform.claude.com/settings/billing',
  limitsUrl: 'https://platform.claude.com/settings/limits',
  keysUrl: 'https://platform.claude.com/settings/keys',
}
const AZURE_PORTAL = 'https://portal.azure.com'
const OLLAMA_DOWNLOAD = 'https://ollama.com/download'

export const ROUTER_PAGES = {
  billingUrl: 'https://openrouter.ai/settings/credits',
  limitsUrl: null,
  keysUrl: 'https://openrouter.ai/settings/keys',
  privacyUrl: 'https://openrouter.ai/settings/privacy',
}

export const MISTRAL: Guide = {
  ...guide('mistral', 'Mistral', 'easy', [
    ['account', MISTRAL_PAGES.home, 'organisation', 'workspace'],
    ['billing', MISTRAL_SUBSCRIPTION, 'payAsYouGo', 'free'],
    ['spending_limit', MISTRAL_PAGES.limitsUrl, 'workspace', 'organisation'],
    ['key', MISTRAL_PAGES.keysUrl, 'once', 'expiry', 'perSeat'],
    ['test', null, 'passwordManager', 'lostKey', 'recordings', 'nextModel'],
  ]),
  ...MISTRAL_PAGES,
  footnote: 'entry.mistral.footnote',
}

export const OPENAI: Guide = {
  ...guide('openai', 'OpenAI', 'easy', [
    ['account', OPENAI_PAGES.home, 'organisation', 'project', 'plus'],
    ['billing', OPENAI_PAGES.billingUrl, 'prepaid', 'autoRecharge'],
    // The page of limits that has an address is the organisation's, with the very form that the project has.
    ['spending_limit', OPENAI_PAGES.home, 'hardLimit', 'organisation'],
    ['key', OPENAI_PAGES.keysUrl, 'notAdmin', 'once'],
    ['test', null, 'passwordManager', 'lostKey', 'recordings'],
  ]),
  ...OPENAI_PAGES,
  alreadyCustomer: { title: 'openai.already.title', body: 'openai.already.body' },
}

export const AZURE: Guide = {
  ...guide('azure', 'Azure OpenAI', 'short', [
    ['account', AZURE_PORTAL, 'deployment', 'price'],
    ['key', null, 'endpoint'],
    ['test', null, 'byHand'],
  ]),
  home: AZURE_PORTAL,
}

export const ANTHROPIC: Guide = {
  ...guide('anthropic', 'Anthropic', 'short', [
    ['account', ANTHROPIC_PAGES.home, 'noTranscription'],
    ['key', ANTHROPIC_PAGES.keysUrl],
    ['test', null],
  ]),
  ...ANTHROPIC_PAGES,
}

export const OLLAMA: Guide = {
  ...guide('ollama', 'Ollama', 'short', [
    ['account', OLLAMA_DOWNLOAD, 'noFees', 'performance'],
    ['test', null, 'noTranscription'],
  ]),
  home: OLLAMA_DOWNLOAD,
}

export const GUIDES: Record<GuideProvider, Guide> = {
  mistral: MISTRAL,
  openai: OPENAI,
  azure: AZURE,
  anthropic: ANTHROPIC,
  ollama: OLLAMA,
}

/** The router has no guide: one signs in to it. */
export function guideFor(provider: string): Guide | undefined {
  const known = GUIDE_PROVIDERS.find((id) => id === provider)
  return known && GUIDES[known]
}

/** The provider's page on which a failure can be mended, if there is one. */
export function pageFor({ target }: GuideErrorRow, provider: string): string | null {
  if (target === 'subscription') return MISTRAL_SUBSCRIPTION
  if (target === 'privacy') return ROUTER_PAGES.privacyUrl
  const pages = provider === 'openrouter' ? ROUTER_PAGES : guideFor(provider)
  const isPage = target === 'billing' || target === 'limits' || target === 'keys'
  return pages && isPage ? pages[`${target}Url`] : null
}

function slot(id: string, alt: string): ScreenshotSlot {
  return { id, src: null, alt, capturedOn: null }
}

type Outline = [id: GuideStepId, url: string | null, ...notes: string[]]

/** An easy guide names each place in the provider's console and has room for a picture of it; a short one does neither. */
function guide(provider: GuideProvider, brand: string, depth: Guide['depth'], outline: Outline[]): Omit<Guide, 'home'> {
  const easy = depth === 'easy'
  const steps = outline.map(([id, url, ...notes], index): GuideStep => {
    const key = (name: string): string => `${provider}.${id}.${name}`
    return {
      id,
      number: String(index + 1).padStart(2, '0'),
      title: key('title'),
      instruction: key('instruction'),
      expected: key('expected'),
      confirmation: key('confirmation'),
      console: easy && url ? key('console') : null,
      link: url ? { url, fallback: key('fallback') } : null,
      notes: notes.map((name) => key(`note.${name}`)),
      reference: easy ? slot(`${provider}-${id.replace('_', '-')}`, key('alt')) : null,
    }
  })
  return {
    provider,
    brand,
    revision: revisionOf(provider),
    verifiedOn: VERIFIED_ON[provider],
    depth,
    summary: `entry.${provider}.summary`,
    footnote: null,
    billingUrl: null,
    limitsUrl: null,
    keysUrl: null,
    preparation: easy ? PREPARATION : [`${provider}.prepare.lead`],
    alreadyCustomer: null,
    steps,
  }
}
