import { errorCode } from '../../core/failureCodes.ts'
import {
  EXCEPTION_TYPE,
  EXCEPTION_VALUE,
  FRAME_FILE,
  FRAME_FUNCTION,
  MAX_FRAMES,
  type MECHANISMS,
  type PLATFORMS,
} from './measuredEvents.ts'
import type { CodeFiles } from './codeFiles.ts'

// An error report tells where in our own code something went wrong, and of what kind it was. Never what it said.

export interface RawError {
  name: string
  message: string
  stack?: string
}

export interface Mechanism {
  handled: boolean
  type: (typeof MECHANISMS)[number]
}

interface TelemetryFrame {
  platform: (typeof PLATFORMS)[number]
  filename: string
  function: string
  lineno: number
  colno: number
  in_app: true
  chunk_id?: string
}

interface TelemetryException {
  type: string
  value: string
  mechanism: Mechanism & { synthetic: false }
  /** The outermost call first. */
  stacktrace: { type: 'raw'; frames: TelemetryFrame[] }
}

export function toRaw(thrown: unknown): RawError {
  if (!(thrown instanceof Error)) return { name: 'Error', message: typeof thrown === 'string' ? thrown : 'unknown' }
  const { name, message, stack } = thrown
  return { name: String(name), message: String(message), ...(stack && { stack: String(stack) }) }
}

export function sanitizeError(
  { name, message, stack = '' }: RawError,
  { files, platform }: { files: CodeFiles; platform: TelemetryFrame['platform'] },
  { handled, type }: Mechanism,
): TelemetryException {
  const frames: TelemetryFrame[] = []
  // A stack begins with the message, whose own lines may look like frames.
  for (const { file, fn = '', line, col } of parseStack(message.includes('\n') ? stack.replace(message, '') : stack)) {
    const filename = files.relativeInApp(file)
    if (!filename || !FRAME_FILE.test(filename)) continue
    const chunk_id = files.chunkIdFor(filename)
    const named = FRAME_FUNCTION.test(fn) ? fn : '<anonymous>'
    const frame = { platform, filename, function: named, lineno: line, colno: col, in_app: true } as const
    if (frames.unshift(chunk_id ? { ...frame, chunk_id } : frame) === MAX_FRAMES) break
  }
  return {
    type: boundedName(name),
    value: boundedCode(message),
    mechanism: { handled, type, synthetic: false },
    stacktrace: { type: 'raw', frames },
  }
}

/** Errors of one class and code from the same line share it. */
export function fingerprintOf({ type, value, stacktrace }: TelemetryException): string {
  const frame = stacktrace.frames.at(-1)
  return `${type}:${value}:${frame ? `${frame.filename}:${frame.lineno}` : 'no-frame'}`.slice(0, 240)
}

interface ParsedFrame {
  file: string
  fn?: string
  line: number
  col: number
}

/** The innermost call first. */
function parseStack(stack: string): ParsedFrame[] {
  return stack.split('\n').flatMap((text) => {
    const [, call = '', line, col, bracket] = /^\s*at (.{1,2000}):(\d{1,9}):(\d{1,9})(\))?\s*$/.exec(text) ?? []
    if (!call) return []
    const place = { line: Number(line), col: Number(col) }
    if (!bracket) return { file: call.replace(/^async /, ''), ...place }
    const open = call.indexOf(' (')
    return { file: call.slice(open + 2), fn: call.slice(0, open).trim(), ...place }
  })
}

function boundedName(name: string): string {
  return EXCEPTION_TYPE.test(name.trim()) ? name.trim() : 'Error'
}

function boundedCode(message: string): string {
  const code = errorCode(message)
  return EXCEPTION_VALUE.test(code) ? code : 'unknown'
}
