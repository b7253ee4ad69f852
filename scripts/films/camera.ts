import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { type Film, filmName, NARRATION } from '../../locales/narration.ts'
import type { Studio } from './studio.ts'
import { ffmpeg, speak } from './voice.ts'

/** What is done on the screen while one sentence is spoken. */
export type Act = () => Promise<unknown>

export interface Folders {
  /** Takes the film and its captions. */
  target: string
  /** Takes what it is made of, and a picture of the end of each sentence. */
  work: string
}

/** In seconds of the film. */
interface Line {
  text: string
  sound: string
  start: number
  end: number
}

const PAUSE_MS = 700

/** Films the acts, one for each sentence of the narration, and lays the voice and the captions under them. */
export async function shoot(studio: Studio, film: Film, acts: Act[], { target, work }: Folders): Promise<void> {
  const { language, display } = studio
  const name = filmName(film, language)
  const sentences = NARRATION[film][language].map((text, i) => {
    const sound = join(work, `${name}-${i + 1}.wav`)
    return { text, sound, seconds: speak(text, language, sound) }
  })
  if (sentences.length !== acts.length)
    throw new Error(`${name}: ${acts.length} acts for ${sentences.length} sentences`)

  const picture = join(work, `${name}.mkv`)
  const camera = await roll(display, picture)
  const lines: Line[] = []
  try {
    await sleep(PAUSE_MS)
    for (const [i, { text, sound, seconds }] of sentences.entries()) {
      const start = camera.seconds()
      await Promise.all([acts[i]!(), sleep(seconds * 1000)])
      await sleep(PAUSE_MS)
      lines.push({ text, sound, start, end: camera.seconds() })
    }
    await sleep(PAUSE_MS)
  } finally {
    await camera.stop()
  }

  const delays = lines.map(({ start }, i) => `[${i + 1}]adelay=${Math.round(start * 1000)}[line${i}];`).join('')
  const voice = `${delays}${lines.map((_, i) => `[line${i}]`).join('')}amix=inputs=${lines.length}:normalize=0[voice]`
  const result = join(target, `${name}.mp4`)
  ffmpeg(
    ...[picture, ...lines.map(({ sound }) => sound)].flatMap((file) => ['-i', file]),
    ...['-filter_complex', voice, '-map', '0:v', '-map', '[voice]'],
    ...['-c:v', 'libx264', '-crf', '27', '-pix_fmt', 'yuv420p', '-r', '15', '-g', '150', '-threads', '2'],
    ...['-c:a', 'aac', '-b:a', '40k', '-movflags', '+faststart', result],
  )
  writeFileSync(join(target, `${name}.vtt`), captions(lines))
  for (const [i, { end }] of lines.entries()) {
    ffmpeg('-ss', String(end - 0.2), '-i', result, '-frames:v', '1', join(work, `${name}-${i + 1}.png`))
  }
}

async function roll(display: string, file: string) {
  const grab = ['-f', 'x11grab', '-framerate', '15', '-i', display]
  const camera = spawn('ffmpeg', ['-y', '-nostats', ...grab, '-preset', 'ultrafast', '-qp', '0', '-threads', '2', file])
  const ended = once(camera, 'exit')
  // The camera tells the moment of its first picture, by the same clock as ours.
  const first = await new Promise<number>((resolve, reject) => {
    let said = ''
    camera.stderr.on('data', (text: Buffer) => {
      const start = /start: ([\d.]+),/.exec((said += text.toString()))
      if (start) resolve(Number(start[1]))
    })
    camera.on('exit', () => reject(new Error(said)))
  })
  return {
    seconds: () => Date.now() / 1000 - first,
    async stop() {
      camera.stdin.end('q')
      await ended
    },
  }
}

function captions(lines: Line[]): string {
  const time = (seconds: number) => new Date(seconds * 1000).toISOString().slice(14, 23)
  const cues = lines.map(({ text, start, end }) => `${time(start)} --> ${time(end - 0.1)}\n${text}\n`)
  return ['WEBVTT\n', ...cues].join('\n')
}
