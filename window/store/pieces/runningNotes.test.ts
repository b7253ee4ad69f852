/*
 * Saves one text file again and again with changed lines, and checks which promises then wait for
 * an answer and what text the model was given. Each test gets a new main part and store with one
 * site open. `save` sends a version through `addFiles`, `promisesIn` answers as the model and logs
 * its input in `read`, and `pending` and `held` show what came of it. Saves within a test build on
 * one another, so their order matters.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry, CommitmentsInput } from '../../../bridge/bridgeRecords.ts'
import { addDaysIso } from '../../../core/dates.ts'
import type { Commitment } from '../../../core/siteRecords.ts'
import { pendingCommitments } from '../../../core/register/pendingCommitments.ts'
import { aFile } from '../../testing/sampleFiles.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { routed } from '../../testing/routedModel.ts'
import { settled, startedStore } from '../../testing/freshStore.ts'

// Notes that the coordinator goes on writing under one name.

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Awaited<ReturnType<typeof open>>
let read: string[]

const open = () =>
  startedStore(
    () => import('./addFiles.ts'),
    () => import('../siteContext.ts'),
  )

beforeEach(async () => {
  main = startMainPart()
  parc = main.addSite('Parc')
  gare = main.addSite('Gare')
  main.instead.watchSite = () => true
  main.base.putDoc('settings', 'app', null, { routing: routed('mistral', 'm', 'active', 'commitment_extraction') })
  read = []
  main.instead.extractCommitments = promisesIn
  store = await open()
  await store.openSite(parc.id)
  // With a fresh date `followFolder` does not take the folder for stale and index it over again.
  store.set((state) => void (state.lastIndexing = new Date().toISOString()))
})
afterEach(() => main.stop())

/** A model that words a promise otherwise each time that it sees it. */
function promisesIn(_: string, { piece }: CommitmentsInput): Commitment[] {
  read.push(piece.text)
  return piece.text.split('\n').flatMap((line): Commitment[] => {
    const [, owner, what, day] = /^(\w+) : (.+) le (\d+)$/.exec(line) ?? []
    if (!owner || !what) return []
    // The count alternates between odd and even, so the first call adds " sans faute" and the
    // second does not. A promise read twice therefore cannot be recognised by an identical
    // description.
    const description = `${what}${' sans faute'.repeat(read.length % 2)}`
    return [{ description, owner, deadline: `2026-09-${day}`, disposition: 'new-action', citation: line }]
  })
}

const HEAD = 'Notes de chantier, tenues au fil des visites.'
/**
 * Runs on across the tests as the seconds of the file's date, so that no two saves share one; it
 * has to stay below 60.
 */
let saves = 0

async function save(...lines: string[]): Promise<void> {
  // The file has been left alone since.
  const date = `${addDaysIso(store.getState().today, -1)}T08:00:${String(++saves).padStart(2, '0')}`
  store.addFiles([aFile('Notes.txt', { date, text: [HEAD, ...lines].join('\n') })], 'local-folder')
  await settled()
}

const piece = () => store.getState().pieces[0]!
const held = () => piece().commitments!.map(({ citation, processed }) => `${citation}${processed ? ' ✓' : ''}`)
const pending = () => pendingCommitments(store.context(store.getState())).map(({ commitment }) => commitment.citation)

/** The user has dealt with all that the piece promised so far. */
function answer(): void {
  // Marks the piece as a whole, not its promises. After the next save the first test expects the
  // mark on the promise answered, while the added one waits.
  store.set((state) => void (state.commitmentsProcessed = [...state.commitmentsProcessed, piece().id]))
}

test('each week’s promise is proposed once, and only the new lines are read', async () => {
  const [one, two, three] = ['Rozec : poser la porte le 12', 'Petit : livrer la rampe le 19', 'Morel : peindre le 26']
  await save(one!)
  expect(pending()).toEqual([one])
  answer()

  await save(one!, two!)
  expect(pending()).toEqual([two])
  await save('Ajouté en tête, sans engagement.', one!, two!, 'x'.repeat(7000), three!)
  expect(pending()).toEqual([two, three])
  expect(held()).toEqual([`${one} ✓`, two, three])
  // Added lines are joined even where old ones stood between them: the third question leaves out
  // the heading, `one` and `two`.
  expect(read).toEqual([`${HEAD}\n${one}`, two, `Ajouté en tête, sans engagement.\n${'x'.repeat(7000)}\n${three}`])
  // The count in the particulars is replaced after each search, not appended to the last.
  expect(piece().meta.match(/engagement/g)).toHaveLength(1)

  // Nothing more is asked: not after another site, nor for a line that was taken out.
  await store.openSite(gare.id)
  await store.openSite(parc.id)
  await save(one!, three!)
  expect(read).toHaveLength(3)
})

test('what was added while no model could answer is read later, with what followed', async () => {
  const [one, two, three] = ['Rozec : poser la porte le 12', 'Petit : livrer la rampe le 19', 'Morel : peindre le 26']
  await save(one!)
  const turn = Promise.withResolvers<void>()
  // The second save gets no answer, so `searchedText` stays at the first save's text. The third is
  // compared with that too, which is why the last question holds both `two` and `three`.
  main.instead.extractCommitments = () => 'pending'
  main.instead.modelTurn = () => turn.promise
  await save(one!, two!)
  await store.persistNow()
  main.instead.extractCommitments = promisesIn
  await save(one!, two!, three!)
  turn.resolve()
  await expect.poll(pending).toEqual([one, two, three])
  expect(read.at(-1)).toBe(`${two}\n${three}`)
})

test('a line is read once it is written to its end', async () => {
  await save('Rozec : poser la porte le 1')
  await save('Rozec : poser la porte le 14')
  expect(pending()).toEqual(['Rozec : poser la porte le 14'])
  // Local clock time without a zone: at UTC+2, 10:00Z becomes 12:00. Dated now, the notes fall
  // within the two quiet minutes, and the question is put off.
  const now = new Date(Date.now() - new Date().getTimezoneOffset() * 60_000).toISOString().slice(0, 19)
  const text = `${HEAD}\nRozec : poser la porte le 14\nPetit : livrer la ram`
  store.addFiles([aFile('Notes.txt', { date: now, text })], 'local-folder')
  await settled()
  expect(read).toHaveLength(2)
  // `addCommitments` takes this field off before it merges what was found; while it is there, the
  // added text is still to be searched.
  expect(piece().searchedText).toBeDefined()
})

test('a promise whose line was corrected does not come back in other words, one for another day does', async () => {
  await save('Rozec : poser la pore du hall le 12')
  answer()
  await save('Rozec : poser la porte du hall le 12')
  expect(pending()).toEqual([])
  await save('Rozec : poser la porte du hall le 14')
  expect(pending()).toEqual(['Rozec : poser la porte du hall le 14'])
})

test('of a promise whose day was corrected the new one waits, also where the line above it changed too', async () => {
  await save('Petit : livrer la rampe le 19', 'Rozec : poser la porte le 14')
  const now = ['Petit : livrer la rampe le 21', 'Rozec : poser la porte le 17']
  await save(...now)
  expect(pending()).toEqual(now)
  // What stands in two lines was said twice.
  const another = 'Rozec : poser la porte le 24'
  // Owner and work are the same as in the line for the 17th, but that line still stands, so this
  // is a second promise and not a correction.
  await save(...now, another)
  expect(pending()).toEqual([...now, another])
})

test('a promise that nobody answered goes with its line, and stays where a whole part was cleared away', async () => {
  const [one, two, three] = ['Rozec : poser la porte le 12', 'Petit : livrer la rampe le 19', 'Morel : peindre le 26']
  await save(one!, two!, three!)
  await save('Morel : poser la porte le 12', two!, three!)
  // Kept promises come first and newly found ones after them, whatever the order of the lines.
  expect(pending()).toEqual([two, three, 'Morel : poser la porte le 12'])
  await save('Morel : poser la porte le 12', three!)
  expect(pending()).toEqual([three, 'Morel : poser la porte le 12'])
  // Only the heading is left. Losing one line dropped its promise just before; losing all of them
  // at once drops none.
  await save()
  expect(pending()).toEqual([three, 'Morel : poser la porte le 12'])
  // Two questions for four saves: the last two only took lines out, which leaves nothing to
  // search.
  expect([read.length, piece().meta.match(/\d+ engagements?/g)]).toEqual([2, ['2 engagements']])
})
