import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { withAudioParts } from './splitLongRecording.ts'
import { type AudioPart, waveHeader, waveParts } from './waveParts.ts'

const home = mkdtempSync(join(tmpdir(), 'quillbeam-long-audio-'))
afterAll(() => rmSync(home, { recursive: true }))

function chunk(kind: string, body: Buffer, length = body.length): Buffer {
  const head = Buffer.from(`${kind}0000`)
  head.writeUInt32LE(length, 4)
  return Buffer.concat([head, body, Buffer.alloc(body.length % 2)])
}

function wave(...chunks: Buffer[]): string {
  writeFileSync(join(home, 'in.wav'), Buffer.concat([Buffer.from('RIFF0000WAVE'), ...chunks]))
  return join(home, 'in.wav')
}

async function all(parts: AsyncIterable<AudioPart>): Promise<AudioPart[]> {
  const drawn: AudioPart[] = []
  for await (const part of parts) drawn.push(part)
  return drawn
}

const format = (hex: string) => chunk('fmt ', Buffer.from(hex.replaceAll(' ', ''), 'hex'))
const PCM = format('0100 0100 803e0000 007d0000 0200 1000')
const extensible = (kind: string) =>
  format(`feff 0100 803e0000 007d0000 0200 1000 1600 1000 04000000 ${kind}00000000001000800000aa00389b71`)
const samples = Buffer.from(Array.from({ length: 80_000 }, (_, i) => i % 251))
const DATA = chunk('data', samples)

test.each([
  ['plain', [PCM, DATA]],
  ['extensible, with a filler of odd length', [extensible('01'), chunk('FLLR', Buffer.alloc(3)), DATA]],
])('a %s file is cut into whole files that lose no sample', async (_, chunks) => {
  const parts = await all(waveParts(wave(...chunks), 1))
  expect(parts.map(({ seconds }) => seconds)).toEqual([1, 1, 0.5])
  expect(Buffer.concat(parts.map(({ bytes }) => bytes.subarray(44))).equals(samples)).toBe(true)
  expect(parts[2]!.bytes.subarray(0, 44).toString('hex')).toBe(
    `52494646a43e000057415645${PCM.toString('hex')}64617461803e0000`,
  )
})

test.each([
  ['stereo', [format('0100 0200 803e0000 007d0000 0200 1000'), DATA]],
  ['at 44,100 Hz', [format('0100 0100 44ac0000 007d0000 0200 1000'), DATA]],
  ['of floats', [extensible('03'), DATA]],
  ['with its data first', [DATA, PCM]],
  ['of odd length', [PCM, chunk('data', Buffer.alloc(3))]],
  ['cut short', [PCM, chunk('data', samples, 90_000)]],
  ['without data', [PCM]],
])('a file %s is refused', async (_, chunks) => {
  await expect(all(waveParts(wave(...chunks)))).rejects.toThrow('audio_format_invalide')
})

/** A converter that notes its arguments, then does this with its input `$7` and its output `$8`. */
function macWith(script: string) {
  const converter = join(home, 'converter')
  writeFileSync(converter, `#!/bin/sh\nprintf '%s\\n' "$@" > '${home}/asked'\n${script}`, { mode: 0o755 })
  return { platform: 'darwin', converter }
}
const asked = () => readFileSync(join(home, 'asked'), 'utf8').trim().split('\n')
const lengths = async (parts: AsyncIterable<AudioPart>) => (await all(parts)).map(({ seconds }) => seconds)

test('25 minutes come in three parts on macOS alone, and nothing is left behind', async () => {
  const path = join(home, 'réunion; $(longue).m4a')
  writeFileSync(path, Buffer.concat([waveHeader(48_000_000), Buffer.alloc(48_000_000)]))
  const mac = macWith('cp "$7" "$8"')
  expect(await withAudioParts(path, lengths, mac)).toEqual([600, 600, 300])
  expect(asked().slice(0, 7)).toEqual(['-f', 'WAVE', '-d', 'LEI16@16000', '-c', '1', path])
  expect(existsSync(dirname(asked()[7]!))).toBe(false)
  await expect(withAudioParts(path, lengths, { ...mac, platform: 'win32' })).rejects.toThrow('audio_trop_lourd')
})

test.each([
  ['fails', 'exit 1', 'audio_conversion_impossible'],
  ['writes without end', 'truncate -s 513M "$8"; exec sleep 60', 'audio_conversion_impossible'],
  ['writes something else', 'echo no > "$8"', 'audio_format_invalide'],
])('a converter that %s leaves nothing behind', async (_, script, code) => {
  await expect(withAudioParts(wave(PCM, DATA), lengths, macWith(script))).rejects.toThrow(code)
  expect(existsSync(dirname(asked()[7]!))).toBe(false)
})
