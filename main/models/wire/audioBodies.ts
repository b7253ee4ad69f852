import { randomUUID } from 'node:crypto'
import { setImmediate as breathe } from 'node:timers/promises'
import { audioFormat } from '../../../core/acceptedFiles.ts'
import type { AudioInput } from './providerMessages.ts'

// A recording is up to 25 MiB. Its request is made of pieces: copied or encoded whole, it would hold up every other one.

/** A multiple of three, so that the pieces' Base64 can be strung together. */
const PIECE = 3 * 256 * 1024

export interface AudioForm {
  type: string
  pieces: Uint8Array[]
}

export function audioForm({ mime, bytes }: AudioInput, fields: Record<string, string | undefined>): AudioForm {
  const boundary = randomUUID()
  const part = (name: string): string => `--${boundary}\r\nContent-Disposition: form-data; name="${name}"`
  const head = `${part('file')}; filename="reunion.${audioFormat(mime)}"\r\nContent-Type: ${mime}\r\n\r\n`
  const rest = Object.entries(fields).map(([name, value]) =>
    value === undefined ? '' : `${part(name)}\r\n\r\n${value}\r\n`,
  )
  return {
    type: `multipart/form-data; boundary=${boundary}`,
    pieces: [Buffer.from(head), ...piecesOf(bytes), Buffer.from(`\r\n${rest.join('')}--${boundary}--\r\n`)],
  }
}

/** The JSON text of these members, with the recording as `input_audio`. */
export async function audioJson({ mime, bytes }: AudioInput, members: object): Promise<Uint8Array[]> {
  const text = JSON.stringify({ ...members, input_audio: { format: audioFormat(mime), data: '' } })
  const end = '"}}'
  const pieces = [Buffer.from(text.slice(0, -end.length))]
  for (const piece of piecesOf(bytes)) {
    pieces.push(Buffer.from(piece.toString('base64'), 'latin1'))
    await breathe()
  }
  return [...pieces, Buffer.from(end)]
}

function* piecesOf(bytes: Buffer): Generator<Buffer> {
  for (let at = 0; at < bytes.length; at += PIECE) yield bytes.subarray(at, at + PIECE)
}
