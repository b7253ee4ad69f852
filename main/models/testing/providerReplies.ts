import type { ModelKind } from '../../../core/models/providers.ts'
import type { Call } from './calls.ts'

// Answers in the shapes that the real providers give them.

/** An answer exactly as it is to go over the line. A text goes as it stands, anything else as JSON. */
export class Reply {
  readonly status: number
  readonly body: unknown
  readonly headers: Record<string, string>

  constructor(status: number, body: unknown = {}, headers: Record<string, string> = {}) {
    this.status = status
    this.body = body
    this.headers = headers
  }
}

/** The line is cut without an answer. */
export const HANG_UP = new Reply(0)

/** A refusal as this provider words it. As the real ones do, it may quote the key. */
export function refusalBy({ provider }: Call, status: number, message: string, code: string | null = null): Reply {
  const bodies: Record<ModelKind, object> = {
    openai: { error: { message, type: 'invalid_request_error', param: null, code } },
    azure: { error: { code: String(status), message } },
    mistral: { detail: message },
    anthropic: { type: 'error', error: { type: 'invalid_request_error', message } },
    openrouter: { error: { message, code: status } },
    ollama: { error: message },
  }
  return new Reply(status, bodies[provider])
}

/** A chat's answer that holds this value, or this very text. */
export function chatReply({ provider, model, name, text, body }: Call, value: unknown): Reply {
  const content = typeof value === 'string' ? value : JSON.stringify(value)
  const [input, output] = [Math.ceil(text.length / 4), Math.ceil(content.length / 4)]
  if (provider === 'ollama') {
    const message = { role: 'assistant', ...(body.think === false ? unthinking(model, content) : { content }) }
    return new Reply(200, {
      model,
      message,
      done: true,
      done_reason: 'stop',
      prompt_eval_count: input,
      eval_count: output,
    })
  }
  if (provider === 'anthropic') {
    const usage = {
      input_tokens: input,
      cache_creation_input_tokens: 0,
      cache_read_input_tokens: 0,
      output_tokens: output,
    }
    const isText = typeof value === 'string'
    const inputs = body.tool_choice?.disable_parallel_tool_use ? [value] : partsOfAnswer(value)
    const uses = inputs.map((input, index) => ({ type: 'tool_use', id: `toolu_0${index + 1}`, name, input }))
    return new Reply(200, {
      model,
      type: 'message',
      content: isText ? [{ type: 'text', text: value }] : uses,
      stop_reason: isText ? 'end_turn' : 'tool_use',
      usage,
    })
  }
  const choice = { index: 0, finish_reason: 'stop', message: { role: 'assistant', content, refusal: null } }
  const usage = { prompt_tokens: input, completion_tokens: output, ...(provider === 'openrouter' && { cost: 0.0002 }) }
  return new Reply(200, { id: 'chatcmpl-1', object: 'chat.completion', model, choices: [choice], usage })
}

/** What two families answer when they are told not to think: nothing at all, and the answer among the thoughts. */
function unthinking(model: string, content: string): object {
  if (model.startsWith('gpt-oss')) return { content: '' }
  return model.startsWith('qwen3-vl') ? { content: '', thinking: content } : { content }
}

/** Unless it is told otherwise, the model calls the tool once for each entry of its lists. */
function partsOfAnswer(value: unknown): object[] {
  const members = Object.entries(value as object)
  const calls = Math.max(1, ...members.map(([, one]) => (Array.isArray(one) ? one.length : 1)))
  return Array.from({ length: calls }, (_, call) =>
    Object.fromEntries(members.map(([name, one]) => [name, Array.isArray(one) ? one.slice(call, call + 1) : one])),
  )
}

export function transcriptionReply({ provider, model, body }: Call, value: unknown): Reply {
  if (typeof value !== 'string') return new Reply(200, value)
  if (provider === 'mistral') {
    const usage = { prompt_audio_seconds: 4, prompt_tokens: 5, completion_tokens: 11 }
    return new Reply(200, { model, text: value, language: null, segments: [], usage })
  }
  const segment = { start: 0, end: 3.7, text: ` ${value}` }
  const timed: Record<string, object> = {
    verbose_json: { duration: 3.7, segments: [{ id: 0, ...segment }] },
    diarized_json: {
      duration: 3.7,
      segments: [{ type: 'transcript.text.segment', id: 'seg_0', speaker: 'A', ...segment }],
    },
  }
  return new Reply(200, { text: value, ...timed[body.response_format], usage: { type: 'duration', seconds: 4 } })
}

/** The least that a schema allows: empty lists, nulls, first choices. A yes-or-no is yes. */
export function emptiestOf(schema: any): unknown {
  const choices: any[] = schema.anyOf ?? [schema.type].flat().map((type) => ({ ...schema, type }))
  if (choices.some(({ type }) => type === 'null')) return null
  const [{ type, properties = {}, enum: values }] = choices
  if (values) return values[0]
  if (type !== 'object') return { array: [], string: '', boolean: true }[type as string] ?? 0
  return Object.fromEntries(Object.entries(properties).map(([member, below]) => [member, emptiestOf(below)]))
}
