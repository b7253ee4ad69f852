/*
 * Decides which telemetry events exist and what each may carry. Small factories build validators,
 * shaped combines them into records, and the catalogue gives each event name a purpose, its
 * properties and those that may be absent. validate looks the event up and hands its properties to
 * refusalOf, which returns the first reason to refuse, or null. Nested records go through the same
 * refusalOf by way of shaped, so an extra member is refused at depth as well.
 */
import { type EventName, UI_EVENTS, type UiEvent } from '../../bridge/measuredEventNames.ts'
import { CODES } from '../../core/failureCodes.ts'
import {
  GUIDE_ACTIONS,
  GUIDE_DEMO_RESULTS,
  GUIDE_PAUSES,
  GUIDE_PROVIDERS,
  TELEMETRY_STEPS,
} from '../../core/guides/guideStepNames.ts'
import { GUIDE_REVISIONS } from '../../core/guides/guideRevisions.ts'
import { isRecord } from '../../core/json.ts'
import { TREATMENTS } from '../../core/models/treatments.ts'

// All that may ever be told to the maker. Every property is a member of a closed list, a number or a text of a fixed
// form: no name, address, path or amount fits in.

export type Purpose = 'usage' | 'errors'
export type Properties = Record<string, unknown>
type Validator = (value: unknown) => boolean

interface EventSpec {
  purpose: Purpose
  props: Record<string, Validator>
  /**
   * Names from props that may be absent. One that is present must still pass its validator.
   */
  optional: string[]
}

const oneOf =
  (list: readonly unknown[]): Validator =>
  (value) =>
    list.includes(value)
/**
 * The patterns given to it are anchored at both ends and have no g flag; with that flag, test
 * would remember its position and answer differently from call to call.
 */
const bounded =
  (pattern: RegExp): Validator =>
  (value) =>
    typeof value === 'string' && pattern.test(value)
/**
 * Whole numbers from -2147483648 to 2147483648, both included; 1.5, NaN and texts fail at
 * Number.isInteger.
 */
const int32: Validator = (value) => Number.isInteger(value) && Math.abs(value as number) <= 2 ** 31
const position: Validator = (value) => int32(value) && (value as number) >= 0
const version = bounded(/^[A-Za-z\d.+-]{1,32}$/)
/** A record of these members and no other. */
const shaped =
  (props: EventSpec['props'], optional: string[] = []): Validator =>
  (value) =>
    isRecord(value) && refusalOf({ props, optional }, value) === null

const PROVIDERS = ['azure', 'openai', 'anthropic', 'mistral', 'ollama', 'openrouter', 'unknown']
const DEMO_PROVIDERS = [...GUIDE_PROVIDERS, 'openrouter']
const SETUP_ENTRIES = ['first_steps', 'settings', 'worksheet', 'register']
const UPDATE_STAGES = ['check', 'download', 'install']
/**
 * Texts, not numbers: includes converts nothing, so the count '3' passes and 3 is refused.
 */
const TREATMENT_COUNTS = ['1', '2', '3', '4', '5']
const PROCESSES = ['main', 'renderer', 'utility', 'gpu', 'other'] as const
export const EXIT_REASONS = ['crashed', 'oom', 'killed', 'other']
/** The service's names for the runtime of the main part and the indexer, and for that of the window. */
export const PLATFORMS = ['node:javascript', 'web:javascript'] as const
export const MECHANISMS = ['generic', 'onunhandledrejection', 'onuncaughtexception'] as const

/**
 * At most 200 characters, with no slash or dot at the start and no colon, backslash or blank
 * anywhere, so an absolute path does not fit.
 */
export const FRAME_FILE = /^[\w@][\w@./-]{0,199}$/
export const FRAME_FUNCTION = /^[\w$.<>[\] ]{1,120}$/
export const EXCEPTION_TYPE = /^[A-Za-z_$][\w$]{0,63}$/
/**
 * One lower-case code such as state_save_failed; a sentence fails at its first blank or capital.
 */
export const EXCEPTION_VALUE = /^[a-z][a-z\d_]{0,63}$/
const CHUNK_ID = /^[A-Za-z\d-]{8,64}$/
/**
 * Has no @, although FRAME_FILE allows one, so a fingerprint can fail where the file name passes.
 */
export const FINGERPRINT = /^[\w:./$-]{1,240}$/
export const MAX_FRAMES = 30
const MAX_EXCEPTIONS = 3

const frameOk = shaped(
  {
    platform: oneOf(PLATFORMS),
    filename: bounded(FRAME_FILE),
    function: bounded(FRAME_FUNCTION),
    lineno: position,
    colno: position,
    in_app: oneOf([true]),
    chunk_id: bounded(CHUNK_ID),
  },
  ['chunk_id'],
)

const exceptionOk = shaped({
  type: bounded(EXCEPTION_TYPE),
  value: bounded(EXCEPTION_VALUE),
  mechanism: shaped({ handled: oneOf([true, false]), type: oneOf(MECHANISMS), synthetic: oneOf([false]) }),
  stacktrace: shaped({
    type: oneOf(['raw']),
    // An empty list of frames passes, since every holds for nothing.
    frames: (frames) => Array.isArray(frames) && frames.length <= MAX_FRAMES && frames.every(frameOk),
  }),
})

/**
 * Unlike the frames, the errors may not be an empty list.
 */
const exceptionList: Validator = (list) =>
  Array.isArray(list) && list.length >= 1 && list.length <= MAX_EXCEPTIONS && list.every(exceptionOk)

/**
 * Takes the purpose first, so that usage and errors become builders whose entries cannot forget
 * theirs.
 */
const event =
  (purpose: Purpose) =>
  (props: EventSpec['props'] = {}, optional: string[] = []): EventSpec => ({ purpose, props, optional })
const usage = event('usage')
const errors = event('errors')
const guideStep = { provider: oneOf(GUIDE_PROVIDERS), revision: oneOf(GUIDE_REVISIONS), step: oneOf(TELEMETRY_STEPS) }

/**
 * The Record type asks for an entry for each EventName, so a new name does not compile until its
 * properties are listed here.
 */
const CATALOGUE: Record<EventName, EventSpec> = {
  usage_started: usage(),
  app_active: usage(),
  real_folder_opened: usage(),
  model_setup_viewed: usage({ configuration: oneOf(['absent', 'present']), entry: oneOf(SETUP_ENTRIES) }),
  model_setup_dismissed: usage(),
  model_guide_step_viewed: usage(guideStep),
  model_guide_step_action: usage({ ...guideStep, action: oneOf(GUIDE_ACTIONS) }),
  model_guide_paused: usage({ ...guideStep, reason: oneOf(GUIDE_PAUSES) }, ['provider', 'revision']),
  model_guide_resumed: usage(guideStep, ['provider', 'revision']),
  model_demo_result: usage({ provider: oneOf(DEMO_PROVIDERS), result: oneOf(GUIDE_DEMO_RESULTS) }),
  model_connection_started: usage(),
  model_connection_completed: usage({ provider: oneOf(PROVIDERS) }),
  model_connection_failed: usage({ provider: oneOf(PROVIDERS), code: oneOf(CODES) }),
  model_treatments_activated: usage({ count: oneOf(TREATMENT_COUNTS) }),
  model_treatment_changed: usage({ treatment: oneOf(TREATMENTS), to: oneOf(['access', 'none']) }),
  cr_exported: usage(),
  cr_mail_handoff: usage(),
  cr_send_accepted: usage(),
  cr_issued: usage({ ordinal: oneOf(['first', 'second', 'later']) }),
  feedback_sent: usage({ kind: oneOf(['bug', 'idea']) }),
  update_failed: usage({ stage: oneOf(UPDATE_STAGES), code: oneOf(CODES) }),
  version_changed: usage({ from_version: version, to_version: version }),
  process_exit: errors({ process: oneOf(PROCESSES), reason: oneOf(EXIT_REASONS), exit_code: int32 }),
  renderer_unresponsive: errors(),
  unclean_exit_detected: errors(),
  $exception: errors(
    {
      $exception_list: exceptionList,
      $exception_level: oneOf(['error']),
      $exception_fingerprint: bounded(FINGERPRINT),
      process: oneOf(['main', 'renderer', 'utility']),
    },
    ['$exception_fingerprint'],
  ),
}

export function isUiEvent(event: unknown): event is UiEvent {
  return (UI_EVENTS as readonly unknown[]).includes(event)
}

type Validated = { ok: true; purpose: Purpose; properties: Properties } | { ok: false; reason: string }

export function validate(event: string, properties: Properties = {}): Validated {
  // Looks at own keys only: toString would otherwise find the method inherited from
  // Object.prototype and pass for a spec.
  const spec = Object.hasOwn(CATALOGUE, event) && CATALOGUE[event as EventName]
  if (!spec) return { ok: false, reason: 'unknown_event' }
  const reason = refusalOf(spec, properties)
  return reason === null ? { ok: true, purpose: spec.purpose, properties } : { ok: false, reason }
}

/**
 * Missing properties are looked for last, so an unknown or invalid one is the reason given when
 * both occur. For model_guide_step_viewed, { provider: 'mistral', step: 'key' } passes the loop,
 * then lacks revision and gives missing_property:revision.
 */
function refusalOf({ props, optional }: Omit<EventSpec, 'purpose'>, given: Properties): string | null {
  for (const [name, value] of Object.entries(given)) {
    if (!Object.hasOwn(props, name)) return `unknown_property:${name}`
    // A property set to undefined still appears in Object.entries, so it is put to its validator
    // even if it is optional.
    if (!props[name]?.(value)) return `invalid_property:${name}`
  }
  const missing = Object.keys(props).find((name) => !optional.includes(name) && !Object.hasOwn(given, name))
  return missing ? `missing_property:${missing}` : null
}
