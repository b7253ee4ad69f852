import { copyFileSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { MAX_AUDIO_SIZE, MAX_RECORDING_SIZE } from '../../core/fileSizeLimits.ts'
import { type SoundPart, soundParts } from './splitRecording.ts'
import { heardIn, recorded } from './testing/soundFiles.ts'

const home = mkdtempSync(join(tmpdir(), 'quillbeam-recordings-'))
afterAll(() => rmSync(home, { recursive: true }))

async function partsOf(name: string, bytes: Uint8Array, size = bytes.length): Promise<SoundPart[]> {
  writeFileSync(join(home, name), bytes)
  truncateSync(join(home, name), size)
  const parts: SoundPart[] = []
  for await (const part of soundParts(join(home, name))) parts.push(part)
  return parts
}

test.each([
  // What is brought                    becomes      of so many seconds
  ['webm', 600.2, {}, 'audio/ogg', [600]],
  // A first try, with the microphone switched off.
  ['webm', 2.4, { bytes: 5 }, 'audio/ogg', [2]],
  ['m4a', 4200, {}, 'audio/mp4', [660, 660, 660, 660, 660, 660, 239]],
  ['m4a', 1800, { bytes: 3000 }, 'audio/mp4', [660, 660, 480]],
  ['wav', 1800, {}, 'audio/wav', [660, 660, 480]],
  // The machine has slept for an hour, or the clock was set back.
  ['webm', 700, { clock: (at: number) => (at < 300 ? at : at + 3600) }, 'audio/ogg', [660, 40]],
] as const)('%s: %d seconds are copied whole into short files', async (kind, seconds, how, mime, lengths) => {
  const bytes = await recorded(kind, seconds, how)
  const parts = await partsOf(`a.${kind}`, bytes)
  expect(parts.map((part) => [part.mime, Math.round(part.seconds!)])).toEqual(lengths.map((length) => [mime, length]))
  const heard = await Promise.all(parts.map((part) => heardIn(part.bytes)))
  expect(heard.map((part) => Math.round(part.seconds))).toEqual(lengths)
  expect(Buffer.concat(heard.map(({ sound }) => sound)).equals((await heardIn(bytes)).sound)).toBe(true)
})

test('a recording that was cut short is heard as far as it came, and a breath at its end is left out', async () => {
  const bytes = await recorded('webm', 660.3)
  const cut = bytes.subarray(0, bytes.length / 2 + 7)
  expect((await partsOf('killed.webm', cut)).map(({ seconds }) => Math.round(seconds!))).toEqual([338])
  expect((await partsOf('breath.webm', bytes)).map(({ seconds }) => Math.round(seconds!))).toEqual([660])
})

const sound = await recorded('webm', 60)
const wrapped = (format: string) => Buffer.concat([Buffer.from(format), Buffer.alloc(1000)])

test.each([
  ['that nobody here can read', 'a.mp3', wrapped('une réunion'), 'audio/mpeg'],
  ['without its index', 'b.M4A', (await recorded('m4a', 60)).subarray(0, 4000), 'audio/mp4'],
  ['of which the most would be lost', 'c.webm', Buffer.concat([sound, sound, sound]), 'audio/webm'],
])('a recording %s goes as it is, and is refused above 25 MiB', async (_, name, bytes, mime) => {
  expect(await partsOf(name, bytes)).toEqual([{ mime, bytes }])
  await expect(partsOf(name, bytes, MAX_AUDIO_SIZE + 1)).rejects.toThrow(
    /^audio_(format_invalide|conversion_impossible)$/,
  )
  await expect(partsOf(name, bytes, MAX_RECORDING_SIZE + 1)).rejects.toThrow('audio_trop_lourd')
})

test('a recording whose clock stands still is no silence', async () => {
  const [part, ...rest] = await partsOf('still.webm', await recorded('webm', 60, { clock: () => 0 }))
  expect([(await heardIn(part!.bytes)).seconds, rest]).toEqual([expect.closeTo(60), []])
})

test('a playlist leads to no other file', async () => {
  copyFileSync('resources/tutorial/reunion.mp3', join(home, 'other.mp3'))
  const list = '#EXTM3U\n#EXT-X-TARGETDURATION:40\n#EXTINF:31,\nother.mp3\n#EXT-X-ENDLIST\n'
  writeFileSync(join(home, 'list.mp3'), list + `${'#'.repeat(99)}\n`.repeat(MAX_AUDIO_SIZE / 99))
  await expect(soundParts(join(home, 'list.mp3')).next()).rejects.toThrow('audio_conversion_impossible')
})
