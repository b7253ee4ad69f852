import { execFile } from 'node:child_process'
import { mkdtemp, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { refuse } from '../../core/failureCodes.ts'
import { type AudioPart, MAX_DECODED, waveParts } from './waveParts.ts'

export interface AudioSystem {
  platform: string
  /** The program that decodes a recording. */
  converter: string
}

const THIS_SYSTEM: AudioSystem = { platform: process.platform, converter: '/usr/bin/afconvert' }

/** Decodes a recording that is too large for one call, and hands out its parts one at a time. Only macOS can. */
export async function withAudioParts<Result>(
  path: string,
  consume: (parts: AsyncIterable<AudioPart>) => Promise<Result>,
  { platform, converter } = THIS_SYSTEM,
): Promise<Result> {
  if (platform !== 'darwin' || (await stat(path)).size > MAX_DECODED) refuse('audio_trop_lourd')
  const folder = await mkdtemp(join(tmpdir(), 'quillbeam-audio-'))
  try {
    const decoded = join(folder, 'decoded.wav')
    await decode(converter, path, decoded)
    return await consume(waveParts(decoded))
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 3 })
  }
}

/** A small file may decode to gigabytes: the converter is stopped once it has written too much. */
async function decode(converter: string, from: string, to: string): Promise<void> {
  const tooLarge = new AbortController()
  const watch = setInterval(() => {
    stat(to).then(
      ({ size }) => size > MAX_DECODED && tooLarge.abort(),
      () => {},
    )
  }, 100)
  try {
    const args = ['-f', 'WAVE', '-d', 'LEI16@16000', '-c', '1', from, to]
    await promisify(execFile)(converter, args, { timeout: 120_000, maxBuffer: 65_536, signal: tooLarge.signal })
  } catch (cause) {
    refuse('audio_conversion_impossible', { cause })
  } finally {
    clearInterval(watch)
  }
}
