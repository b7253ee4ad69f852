// Makes the tutorial's recording and films anew, from the real application, into resources/tutorial:
//   npm run films -- [recording] [dossier-fr] [dossier-en] [report-fr] [report-en]
// Afterwards, look at the picture of each sentence in dist/films.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { LANGUAGES } from '../core/chosenLanguage.ts'
import { endApplications } from '../scenarios/scenarioApplication.ts'
import { filmDossier } from './films/dossierFilm.ts'
import { filmReport } from './films/reportFilm.ts'
import { recordMeeting } from './films/voice.ts'
import { requireKnown } from './requireKnownName.ts'

const root = join(import.meta.dirname, '..')
const folders = { target: join(root, 'resources', 'tutorial'), work: join(root, 'dist', 'films') }
const films = Object.entries({ dossier: filmDossier, report: filmReport }).flatMap(([subject, film]) =>
  LANGUAGES.map((language) => ({ name: `${subject}-${language}`, language, film })),
)
const named = process.argv.slice(2)
requireKnown(named, ['recording', ...films.map(({ name }) => name)], 'film')
const isWanted = ({ name }: { name: string }): boolean => named.length === 0 || named.includes(name)

for (const folder of Object.values(folders)) mkdirSync(folder, { recursive: true })
if (isWanted({ name: 'recording' })) recordMeeting(folders.work, join(folders.target, 'reunion.mp3'))
for (const { language, film } of films.filter(isWanted)) await film(language, folders).finally(endApplications)
console.log(`The pictures of the sentences are in ${folders.work}`)
