import { refuse } from '../../../core/failureCodes.ts'
import { given, isRecord, recordOf, recordsOf, textOf } from '../../../core/json.ts'
import { unreadable } from './providerFailures.ts'

// What each provider's answer holds for us. An answer that was cut is never taken for a whole one.

export interface Transcription {
  text: string
  /** In seconds. */
  duration?: number
  segments?: { speaker?: string; text: string; start?: number; end?: number }[]
}

export interface Decisions {
  model?: string
  answers: Record<string, unknown>
}

const CUT = ['length', 'model_length', 'content_filter', 'error', 'max_tokens', 'model_context_window_exceeded']

export function chatContent(body: unknown): string {
  const { message, finish_reason } = recordsOf(recordOf(body).choices)[0] ?? {}
  const { content } = recordOf(message)
  // A model that thinks aloud answers in parts, its thoughts among them.
  const parts = recordsOf(content).flatMap((part) => (part.type === 'text' ? textOf(part.text) : []))
  return whole(textOf(content) || parts.join(''), finish_reason)
}

export function ollamaContent(body: unknown): string {
  const { message, done_reason } = recordOf(body)
  const { content, thinking } = recordOf(message)
  // A model that was told not to think may write its whole answer where its thoughts would stand.
  const answer = textOf(content) || (isRecord(parsed(textOf(thinking))) ? textOf(thinking) : '')
  return whole(answer, done_reason)
}

export function anthropicContent(body: unknown, schema: object): string {
  const { content, stop_reason } = recordOf(body)
  const input = recordsOf(content).find(({ type }) => type === 'tool_use')?.input
  const text = whole(input == null ? '' : JSON.stringify(input), stop_reason)
  if (!isRecord(input)) return text
  const wanted = recordOf(recordOf(schema).properties)
  const members = Object.entries(input).map(([name, value]) => [name, unquoted(value, wanted[name])])
  return JSON.stringify(Object.fromEntries(members))
}

export function decisionsOf(body: unknown): Decisions {
  const { model, answers } = recordOf(body)
  if (!isRecord(answers)) refuse('model_empty_response')
  return typeof model === 'string' ? { model, answers } : { answers }
}

export function transcriptionOf(body: unknown): Transcription {
  const { text, duration, segments: listed } = recordOf(body)
  // An empty text is silence, which a caller may accept. An answer without any is no transcript.
  if (typeof text !== 'string') throw unreadable()
  if (!text) refuse('model_empty_response')
  const segments = recordsOf(listed).map(({ speaker, text: said, start, end }) =>
    given({
      // The router numbers its speakers, from 0.
      speaker: typeof speaker === 'number' ? String(speaker) : textOf(speaker) || undefined,
      text: textOf(said).trim(),
      start: numberOf(start),
      end: numberOf(end),
    }),
  )
  return given({ text: text.trim(), duration: numberOf(duration), ...(segments.length > 0 && { segments }) })
}

const THOUGHTS = /^(?:\s*<think(?:ing)?>)?[^]*?<\/think(?:ing)?>|^\s*<think(?:ing)?>[^]*/
const OBJECT_START = /\{\s*["}]/g
const TEXT_OR_BRACE = /"[^"\\]*(?:\\[^][^"\\]*)*"|[{}]/g

/**
 * What the text of a structured answer holds, or nothing. Many a model server ignores the wanted shape, and its model
 * thinks aloud, fences the object or adds a sentence. One that was cut or broken is not mended.
 */
export function structuredAnswer(text: string): unknown {
  const plain = parsed(text)
  if (plain !== undefined) return plain
  const said = text.replace(THOUGHTS, '')
  const objects: string[] = []
  OBJECT_START.lastIndex = 0
  for (let start = OBJECT_START.exec(said); start; start = OBJECT_START.exec(said)) {
    const end = endOfObject(said, start.index)
    objects.push(said.slice(start.index, end))
    OBJECT_START.lastIndex = end
  }
  return objects.length === 1 ? parsed(objects[0]!) : undefined
}

function endOfObject(text: string, start: number): number {
  let depth = 0
  TEXT_OR_BRACE.lastIndex = start
  for (let found = TEXT_OR_BRACE.exec(text); found; found = TEXT_OR_BRACE.exec(text)) {
    if (found[0] === '{') depth++
    else if (found[0] === '}' && --depth === 0) return TEXT_OR_BRACE.lastIndex
  }
  return text.length
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

function whole(content: string, reason: unknown): string {
  if (CUT.includes(textOf(reason))) refuse(content ? 'model_truncated' : 'model_budget_exceeded')
  if (!content) refuse('model_empty_response')
  return content
}

/** Now and then a list comes as the JSON text of one. Left so, it would be read as "nothing found". */
function unquoted(value: unknown, schema: unknown): unknown {
  const types = [recordOf(schema), ...recordsOf(recordOf(schema).anyOf)].flatMap(({ type }) => type)
  const wantsStructure = (types.includes('array') || types.includes('object')) && !types.includes('string')
  if (typeof value !== 'string' || !wantsStructure) return value
  const read = parsed(value)
  if (types.includes(read === null ? 'null' : Array.isArray(read) ? 'array' : typeof read)) return read
  refuse('model_empty_response')
}

function numberOf(value: unknown): number | undefined {
  return typeof value === 'number' ? value : undefined
}
