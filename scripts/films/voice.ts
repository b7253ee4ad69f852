import { execFileSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { join } from 'node:path'
import type { Language } from '../../core/siteRecords.ts'
import { TUTORIAL_PEOPLE, TUTORIAL_TRANSCRIPT } from '../../core/demo/tutorialMeeting.ts'

const VOICES: Record<Language, string> = { fr: 'fr-FR', en: 'en-GB' }

/** What the voice would say wrongly as it is written. */
const SPOKEN: Record<Language, [written: string, spoken: string][]> = {
  fr: [
    ['Quillbeam', 'Kouile bime'],
    ['PDF', 'pé dé èf'],
  ],
  en: [
    ['Quillbeam', 'Quill beam'],
    ['PDF', 'P D F'],
  ],
}

/** 16,000 samples of two bytes. */
const BYTES_PER_SECOND = 32_000

/** Speaks a sentence into a WAV file and answers how many seconds it lasts. */
export function speak(sentence: string, language: Language, file: string, pitch = 100): number {
  // A dash gives no pause.
  let text = sentence.replaceAll(' — ', ', ')
  for (const [written, spoken] of SPOKEN[language]) text = text.replaceAll(written, spoken)
  const marked = `<pitch level='${pitch}'><speed level='94'>${text}</speed></pitch>`
  execFileSync('pico2wave', ['-l', VOICES[language], '-w', file, marked])
  return statSync(file).size / BYTES_PER_SECOND
}

/** The tutorial's meeting, line by line, the electrician in a lower voice. */
export function recordMeeting(work: string, target: string): void {
  const lines = TUTORIAL_TRANSCRIPT.split('\n').map((line, i) => {
    const file = join(work, `meeting-${i}.wav`)
    speak(line, 'fr', file, line.startsWith(TUTORIAL_PEOPLE.electrician) ? 62 : 100)
    return file
  })
  const pauses = lines.map((_, i) => `[${i}]apad=pad_dur=0.5[line${i}];`).join('')
  const joined = `${pauses}${lines.map((_, i) => `[line${i}]`).join('')}concat=n=${lines.length}:v=0:a=1`
  ffmpeg(
    ...lines.flatMap((file) => ['-i', file]),
    ...['-filter_complex', joined, '-ar', '22050', '-b:a', '48k'],
    ...['-metadata', 'title=Réunion fictive (voix synthétique)', '-metadata', `comment=${TUTORIAL_TRANSCRIPT}`],
    target,
  )
}

export function ffmpeg(...args: string[]): void {
  execFileSync('ffmpeg', ['-y', '-v', 'error', '-nostdin', ...args], { stdio: 'inherit' })
}
