// Makes the tutorial's recording anew, into resources/tutorial: npm run films
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { recordMeeting } from './films/voice.ts'

const root = join(import.meta.dirname, '..')
const target = join(root, 'resources', 'tutorial')
const work = join(root, 'dist', 'films')
for (const folder of [target, work]) mkdirSync(folder, { recursive: true })

recordMeeting(work, join(target, 'reunion.mp3'))
