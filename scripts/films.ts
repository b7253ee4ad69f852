// Makes the tutorial's recording and films anew, from the real application, into resources/tutorial:
//   npm run films -- [recording] [dossier-fr] [dossier-en] [report-fr] [report-en]
// Afterwards, look at the picture of each sentence in dist/films.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { LANGUAGES } from '../core/dates.ts'
import { endApplications } from '../scenarios/application.ts'
import { filmDossier } from './films/dossierFilm.ts'
import { filmReport } from './films/reportFilm.ts'
import { recordMeeting } from './films/voice.ts'

const root = join(import.meta.dirname, '..')
const folders = { target: join(root, 'resources', 'tutorial'), work: join(root, 'dist', 'films') }
const named = process.argv.slice(2)
const isWanted = (name: string): boolean => named.length === 0 || named.includes(name)

for (const folder of Object.values(folders)) mkdirSync(folder, { recursive: true })
if (isWanted('recording')) recordMeeting(folders.work, join(folders.target, 'reunion.mp3'))
for (const [name, film] of Object.entries({ dossier: filmDossier, report: filmReport })) {
  for (const language of LANGUAGES) {
    if (isWanted(`${name}-${language}`)) await film(language, folders).finally(endApplications)
  }
}
console.log(`The pictures of the sentences are in ${folders.work}`)
