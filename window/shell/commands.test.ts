/*
 * Runs commands by their id on a real site in a fresh store, then compares the screen, the titles
 * of the notices and the requests made to the main part. Each setup starts the main part and the
 * store first and imports the screen and the commands after them, so the tests share no imported
 * bindings fixed at the top.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type MainPart, startMainPart } from '../testing/mainPart.ts'
import { startedStore, type Store } from '../testing/freshStore.ts'

let main: MainPart
let store: Store
let play: (typeof import('./commands.ts'))['play']
let screen: typeof import('./openScreen.ts')

beforeEach(async () => {
  main = startMainPart()
  const { id } = main.addSite('Résidence du Parc')
  store = await startedStore()
  await store.openSite(id)
  screen = await import('./openScreen.ts')
  ;({ play } = await import('./commands.ts'))
})
afterEach(() => main.stop())

const titles = () => store.getState().toasts.map(({ title }) => title)

test.each([
  ['view:journal', { view: 'journal' }, []],
  ['view:nowhere', { view: 'dossier' }, []],
  ['palette', { view: 'dossier', palette: true }, []],
  ['agent', { view: 'dossier', beat: null }, ['Scène de démonstration']],
  ['field', { view: 'dossier' }, ['Scène de démonstration']],
  ['reindexer', { view: 'dossier' }, ['Dossier relu']],
])('%s on a site of one’s own', async (id, shown, told) => {
  await play(id)
  expect(screen.getScreen()).toMatchObject(shown)
  expect(titles()).toEqual(told)
})

test('on a site that is read-only, what would change it does nothing', async () => {
  store.set((state) => void (state.frozen = 'newer'), false)
  const before = screen.getScreen()
  // Drops the requests that the setup made, so the comparison below sees only those of the
  // commands.
  main.asked.length = 0
  // On a real site, field would raise the notice about demonstration scenes. That no title appears
  // shows that play looks at frozen first.
  for (const id of ['reset', 'reindexer', 'field', 'email', 'report', 'palette']) await play(id)
  screen.ask('A-104')
  expect([screen.getScreen(), titles(), main.asked]).toEqual([before, [], []])
})

test('no palette waits behind the demonstration site to open with the next one', async () => {
  await store.openSite('kpr')
  await play('palette')
  expect(screen.getScreen().palette).toBe(false)
})

test('one press of the keys that arrives twice toggles the palette once', () => {
  // The press at 1100 comes 100 after the first and counts as the same one, so the palette stays
  // open. Those at 1300 and 1700 count as new: one closes it, the other opens it.
  const opened = [1000, 1100, 1300, 1700].map((at) => {
    screen.togglePalette(at)
    return screen.getScreen().palette
  })
  expect(opened).toEqual([true, true, false, true])
})

test('a view comes to the front, and what another one was asked for is dropped', async () => {
  screen.openLink({ type: 'action', ref: 'A-104' })
  expect(screen.getScreen()).toMatchObject({ view: 'register', focus: { id: 'A-104' } })
  // Set by hand, so that the next command has both this and the link's focus to clear.
  screen.change({ connect: { entry: 'register' } })
  await play('feedback')
  expect(screen.getScreen()).toMatchObject({ section: 'settings-feedback', connect: null, focus: null })
  // Without a section of its own, this must also clear the one that feedback asked for.
  await play('settings')
  expect(screen.getScreen()).toMatchObject({ view: 'settings', section: null })
})
