// The closed sets of names that the provider guides share with their usage events.

export const GUIDE_PROVIDERS = ['mistral', 'openai', 'azure', 'anthropic', 'ollama'] as const
export type GuideProvider = (typeof GUIDE_PROVIDERS)[number]

/** In the order of the journey; a guide uses some of them. */
export const GUIDE_STEPS = ['account', 'billing', 'spending_limit', 'key', 'test'] as const
export type GuideStepId = (typeof GUIDE_STEPS)[number]

/** "choice" is the choice of a provider, before any guide is open. */
export const TELEMETRY_STEPS = ['choice', ...GUIDE_STEPS] as const

export const GUIDE_ACTIONS = ['open_provider', 'show_reference', 'confirm_done', 'back', 'report_mismatch'] as const
export type GuideAction = (typeof GUIDE_ACTIONS)[number]

export const GUIDE_PAUSES = ['later', 'payer', 'without_model', 'local_only'] as const

export const GUIDE_DEMO_RESULTS = ['displayed', 'unchanged', 'failed', 'cancelled'] as const
export type DemoResult = (typeof GUIDE_DEMO_RESULTS)[number]
