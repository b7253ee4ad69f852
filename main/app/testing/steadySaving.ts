// Saves one state of a site after the other until it is killed, and says which ones are safe. Its test ends it anywhere.
import { writeSync } from 'node:fs'
import { createDocuments } from '../../../bridge/sendChangedRecords.ts'
import { largeSite } from '../../../core/demo/largeSite.ts'
import type { SiteState } from '../../../core/siteState.ts'
import { Base, ENCRYPTION_REFUSED } from '../database.ts'
import { setEngine } from '../engine.ts'
import { Sites } from '../sites.ts'
import { directSlices } from './slices.ts'

export const SITE = 'kpr'

export function firstState(): SiteState {
  return largeSite({ pieces: 400, length: 3000, actions: 60, journal: 40 }, SITE)
}

/** The work of a step: now and then a whole folder is read again, else a click or two, some of them in place. */
export function step(document: SiteState, number: number): void {
  document.seq = number
  const action = document.actions[number % document.actions.length]!
  action.status = action.status === 'open' ? 'closed' : 'open'
  document.journal = [
    { id: `s-${number}`, date: document.today, kind: 'pilot', title: `${number}` },
    ...document.journal,
  ]
  if (number % 3 === 0) document.pieces.splice(number % document.pieces.length, 1)
  if (number % 7 === 0)
    document.pieces = document.pieces.map((piece) => ({ ...piece, text: `${number} ${piece.text}` }))
}

if (process.argv[1] === import.meta.filename) {
  const base = Base.open(process.argv[2]!, ENCRYPTION_REFUSED)
  setEngine({ base, sites: new Sites(base, () => {}) })
  const documents = createDocuments(directSlices())
  const document = firstState()
  writeSync(1, '0\n')
  for (let number = 1; ; number++) {
    step(document, number)
    await documents.save(SITE, document)
    writeSync(1, `${number}\n`)
  }
}
