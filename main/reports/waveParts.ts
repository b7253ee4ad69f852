import { type FileHandle, open } from 'node:fs/promises'
import { refuse } from '../../core/failureCodes.ts'

// WAVE files of one channel, 16,000 samples a second, 16 bits each.

export const MAX_DECODED = 512 * 1024 * 1024
const SAMPLE_RATE = 16_000
const BYTES_A_SECOND = 32_000
const LONGEST_PART_S = 600
const EXTENSIBLE = 65_534
const PCM_SUBFORMAT = Buffer.from('0100000000001000800000aa00389b71', 'hex')

export interface AudioPart {
  /** A whole WAVE file. */
  bytes: Buffer
  seconds: number
}

/** What stands before that many bytes of samples. */
export function waveHeader(bytes: number): Buffer {
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(bytes + 36, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(SAMPLE_RATE, 24)
  header.writeUInt32LE(BYTES_A_SECOND, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(bytes, 40)
  return header
}

/** Cuts a file into parts. Only the part that is drawn is in memory. */
export async function* waveParts(path: string, seconds = LONGEST_PART_S): AsyncGenerator<AudioPart> {
  if (!Number.isInteger(seconds) || seconds < 1 || seconds > LONGEST_PART_S) notRecorded()
  const file = await open(path)
  try {
    const { start, end } = await findSamples(file)
    for (let at = start; at < end; at += seconds * BYTES_A_SECOND) {
      const length = Math.min(seconds * BYTES_A_SECOND, end - at)
      yield {
        bytes: Buffer.concat([waveHeader(length), await read(file, at, length)]),
        seconds: length / BYTES_A_SECOND,
      }
    }
  } finally {
    await file.close()
  }
}

async function findSamples(file: FileHandle): Promise<{ start: number; end: number }> {
  const { size } = await file.stat()
  if (size > MAX_DECODED) refuse('audio_trop_lourd')
  const head = await read(file, 0, 12)
  if (head.toString('latin1', 0, 4) !== 'RIFF' || head.toString('latin1', 8) !== 'WAVE') notRecorded()
  let acceptable = false
  for (let at = 12; at + 8 <= size;) {
    const chunk = await read(file, at, 8)
    const [kind, length, start] = [chunk.toString('latin1', 0, 4), chunk.readUInt32LE(4), at + 8]
    if (start + length > size || (kind === 'fmt ' && length < 16)) notRecorded()
    if (kind === 'fmt ') acceptable = isOurFormat(await read(file, start, Math.min(length, 40)))
    if (kind === 'data')
      return acceptable && length > 0 && length % 2 === 0 ? { start, end: start + length } : notRecorded()
    at = start + length + (length % 2)
  }
  return notRecorded()
}

function isOurFormat(format: Buffer): boolean {
  const tag = format.readUInt16LE(0)
  const extended =
    tag === EXTENSIBLE &&
    format.length === 40 &&
    format.readUInt16LE(16) >= 22 &&
    format.readUInt16LE(18) === 16 &&
    format.subarray(24).equals(PCM_SUBFORMAT)
  // Channels, rates and widths stand as in the header that we write.
  return (tag === 1 || extended) && format.subarray(2, 16).equals(waveHeader(0).subarray(22, 36))
}

async function read(file: FileHandle, at: number, length: number): Promise<Buffer> {
  const bytes = Buffer.allocUnsafe(length)
  for (let done = 0; done < length;) {
    const { bytesRead } = await file.read(bytes, done, length - done, at + done)
    if (bytesRead === 0) notRecorded()
    done += bytesRead
  }
  return bytes
}

function notRecorded(): never {
  refuse('audio_format_invalide')
}
