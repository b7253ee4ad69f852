/*
 * Exercises when pieces are sent to the models, held back, or asked about again. A store runs
 * against a simulated main part: `main.instead` replaces its answers, `main.asked` records the
 * requests and `main.tell` sends events. Before each test Parc is opened, with Gare as a second
 * site to switch to. Tests that need a restart open a new store on the same main part, so they
 * have to persist first.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CatalogEntry, CommitmentsInput } from '../../../bridge/bridgeRecords.ts'
import { addDaysIso } from '../../../core/dates.ts'
import { revisionOf } from '../../../core/fileRevision.ts'
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import { aFile, aRow, aScan, aWorkbook } from '../../testing/sampleFiles.ts'
import { type MainPart, startMainPart } from '../../testing/mainPart.ts'
import { routed } from '../../testing/routedModel.ts'
import { settled, startedStore } from '../../testing/freshStore.ts'

let main: MainPart
let parc: CatalogEntry
let gare: CatalogEntry
let store: Awaited<ReturnType<typeof open>>

const open = async () => {
  const loads = [() => import('./addFiles.ts'), () => import('./folderEvents.ts')] as const
  const opened = await startedStore(...loads)
  opened.followFolders()
  return opened
}

beforeEach(async () => {
  main = startMainPart()
  gare = main.addSite('Gare')
  parc = main.addSite('Parc')
  // The event is sent from a timer, so it comes only after the call itself has returned.
  main.instead.watchSite = (siteId) => {
    setTimeout(() => main.tell('onCaughtUp', { siteId }))
    return true
  }
  store = await open()
  await store.openSite(parc.id)
  store.set((state) => void (state.lastIndexing = new Date().toISOString()))
})
afterEach(() => main.stop())

/**
 * A request answered with this stays in flight for good and keeps its place in the queue.
 */
const never = () => new Promise(() => {})
const reading = () => ({ readable: true, text: 'Fissure.', nature: 'photo', model: 'vision', pages: 1 })
const asked = (name: string) => main.asked.filter((request) => request.name === name)

test('scans whose turn had not come are read after a restart, each of them once', async () => {
  main.instead.readPiece = never
  const scans = ['a', 'b', 'c', 'd', 'e'].map((name) => aScan(`${name}.jpg`))
  store.addFiles(scans, 'local-folder')
  await store.persistNow()
  // Empties the record, so that the counts below cover only what the new store asks for.
  main.asked.length = 0
  const answer = Promise.withResolvers<void>()
  main.instead.readPiece = () => answer.promise.then(reading)
  store = await open()
  // With the answers held back, two of the five scans are out and three wait for their turn.
  expect(asked('readPiece')).toHaveLength(2)
  // A pass over the folder finds them as well.
  store.addFiles(scans, 'indexing')
  answer.resolve()
  await expect.poll(() => store.getState().pieces.filter(({ inProgress }) => inProgress)).toEqual([])
  // Five and not more: the pass over the folder found scans that were already queued or being
  // read, and must not have them read twice.
  expect(asked('readPiece')).toHaveLength(5)
})

test('commitments are looked for again after a switch of site, in an old piece only where it had just arrived', async () => {
  const routing = routed('local', 'm', 'active', 'commitment_extraction')
  store.set((state) => void (state.settings = { ...state.settings, routing }), false)
  const answer = Promise.withResolvers<never[]>()
  main.instead.extractCommitments = () => answer.promise
  // Far older than the days searched in a backlog. Of the two files with this date, only the one
  // that came in as an arrival is still owed a search after the switch.
  const date = '2020-01-01T08:00:00'
  store.addFiles(
    [aFile('recent.txt', { date: new Date().toISOString().slice(0, 19) }), aFile('old.txt', { date })],
    'indexing',
  )
  store.addFiles([aFile('arrived.txt', { date })], 'local-folder')
  await store.openSite(gare.id)
  // Let go only once Gare is open. Requests made on the return to Parc get the same promise,
  // settled by then, and are answered at once.
  answer.resolve([])
  await store.openSite(parc.id)
  // An empty list counts as searched, since it is truthy. Only a piece whose `commitments` are
  // undefined is left out.
  const searched = () => store.getState().pieces.flatMap(({ file, commitments }) => (commitments ? [file] : []))
  await expect.poll(() => searched()).toEqual(['recent.txt', 'arrived.txt'])
})

test('minutes of more than three weeks are not searched for promises, not even where they have just arrived', async () => {
  const routing = routed('local', 'm', 'active', 'commitment_extraction')
  store.set((state) => void (state.settings = { ...state.settings, routing }), false)
  main.instead.extractCommitments = () => []
  const daysAgo = (days: number) => `${addDaysIso(store.getState().today, -days)}T08:00:00`
  // One report on each side of the limit: 21 days is still searched, 22 is not. The note is 22
  // days old as well but no report, so the limit does not touch it.
  const minutes = [21, 22].map((days) => aFile(`CR ${days}.txt`, { kind: 'report', date: daysAgo(days) }))
  store.addFiles([...minutes, aFile('note.txt', { date: daysAgo(22) })], 'local-folder')
  const searched = () => store.getState().pieces.flatMap(({ file, commitments }) => (commitments ? [file] : []))
  await expect.poll(searched).toEqual(['CR 21.txt', 'note.txt'])
  await settled()
  // The list above could also be right while a third answer was under way. The count shows that
  // the older report was never sent.
  expect(asked('extractCommitments')).toHaveLength(2)
})

/**
 * 03/09/2026 can be 3 September or 9 March, so the list is held until someone says which. Promises
 * wait for such a list.
 */
const HELD = aWorkbook('registre.xlsx', [aRow('Livrer les portes', { deadlineCell: '03/09/2026' })], {
  list: { dates: { kind: 'undecidable', reason: 'ambiguous', samples: ['03/09/2026'] } },
})
const aMail = (name: string) =>
  aFile(name, {
    kind: 'email',
    date: new Date().toISOString().slice(0, 19),
    text: 'Les portes du R+2 seront livrées sur le site le 24 août.',
  })

/** The register that each mail was read against. */
function followRegisters(): string[] {
  const routing = routed('local', 'm', 'active', 'commitment_extraction')
  store.set((state) => void (state.settings = { ...state.settings, routing }), false)
  const read: string[] = []
  // Notes the title and then the refs of the register sent along, such as "portes A-001", or just
  // "portes" for an empty register. Requests for pieces that are not mails are answered but not
  // noted.
  main.instead.extractCommitments = (_: string, { piece, register }: CommitmentsInput) => {
    if (piece.kind === 'email') read.push([piece.title, ...register.map(({ ref }) => ref)].join(' '))
    return []
  }
  return read
}

// The last column is the ref that the mails should see. Only an answer on the dates turns the held
// row into action A-001. In the other two cases the mails are read against an empty register.
test.each([
  ['the user says how its dates are written', () => answerHeld('day-first'), 'A-001'],
  ['the user leaves it out', () => answerHeld(null), ''],
  ['a day has passed', passADay, ''],
])('while a workbook waits for its dates the mails wait as well, over a restart, until %s', async (_, end, ref) => {
  followRegisters()
  store.addFiles([aMail('portes.eml'), HELD, aMail('pose.eml')], 'indexing')
  await store.persistNow()
  store = await open()
  // The list from the call before the restart is discarded. This one holds only what the new store
  // asks.
  const read = followRegisters()
  store.addFiles([aMail('seuils.eml')], 'local-folder')
  const { mailsWaiting } = await import('./askModels.ts')
  // Long enough for the check that runs every 500 ms while mails wait, so a mail let through too
  // early would show up in `read`.
  await new Promise((resolve) => setTimeout(resolve, 1000))
  // The three are portes, pose and seuils: two from before the restart and one that arrived after
  // it. The workbook is not counted.
  expect([read, mailsWaiting(store.getState())]).toEqual([[], 3])
  await end()
  const expected = ['portes', 'pose', 'seuils'].map((title) => `${title} ${ref}`.trim())
  // Sorted, because the order in which the queue takes the mails is not what is tested.
  await expect.poll(() => read.toSorted()).toEqual(expected)
  expect(mailsWaiting(store.getState())).toBe(0)
})

async function answerHeld(convention: 'day-first' | null): Promise<void> {
  const { resolveHeldRegister } = await import('../register/chooseLists.ts')
  resolveHeldRegister(store.getState().folderLists[0]!.id, convention)
}

function passADay(): void {
  // 25 hours is just past the 24 that promises wait for an answer. The list keeps its open
  // question, but no longer holds up the mails.
  const askedAt = new Date(Date.now() - 25 * 3_600_000).toISOString()
  store.set((state) => {
    state.folderLists = state.folderLists.map((list) => ({ ...list, dates: { ...list.dates!, askedAt } }))
  })
}

test('the mails of a folder are read against the workbook that comes after them', async () => {
  const read = followRegisters()
  // Without its open question about dates the list is not held, so the mails wait here only for
  // the folder to be read to its end.
  const { dates: _, ...list } = HELD.lists![0]!
  const files = [aMail('portes.eml'), { ...HELD, lists: [list] }]
  for (const [at, file] of files.entries()) {
    main.tell('onIndexed', { siteId: parc.id, file, rank: at + 1, total: 2 })
    // Waits for the mail's piece before the workbook is told, which keeps the mail first.
    await expect.poll(() => store.getState().pieces).toHaveLength(1)
  }
  // Ends the reading of the folder. The mail set aside until then is asked about, and its request
  // must carry the workbook's action.
  main.tell('onIndexingDone', { siteId: parc.id, total: 2, paths: files.map(({ path }) => path) })
  await expect.poll(() => read).toEqual(['portes A-001'])
})

test('after a reconnection that was called off, the folder and the readings are taken up again', async () => {
  const answer = Promise.withResolvers<void>()
  main.instead.readPiece = () => answer.promise.then(reading)
  store.addFiles(
    ['a', 'b', 'c'].map((name) => aScan(`${name}.jpg`)),
    'local-folder',
  )
  main.instead.reconnectSite = async () => {
    // The readings are answered while the reconnection is still under way, and the timer gives
    // them a turn to come in before it is called off.
    answer.resolve()
    await new Promise((resolve) => setTimeout(resolve))
    return { ok: false, reason: 'cancelled' }
  }
  await store.changeSiteLifecycle(parc.id, 'reconnect')
  // The folder must be watched again, with the files that the site already knows.
  // `arrayContaining` leaves room for the other two scans.
  const held = expect.arrayContaining([{ path: '/chantiers/Parc/a.jpg', date: '2026-07-14T08:00:00', size: 2048 }])
  expect(asked('watchSite').at(-1)?.args).toEqual([parc.id, held])
  await expect.poll(() => store.getState().pieces.filter(({ inProgress }) => inProgress)).toEqual([])
})

test('after a closing that was called off, the scans that it had refused are read', async () => {
  const { startShutdownGuard } = await import('../../shell/answerClosing.ts')
  startShutdownGuard()
  main.instead.readPiece = () => Promise.reject(new Error('app_closing'))
  store.addFiles(
    ['a', 'b', 'c'].map((name) => aScan(`${name}.jpg`)),
    'local-folder',
  )
  await settled()
  // Every refusal frees a place in the queue, so all three scans are tried, and none is read.
  expect(asked('readPiece')).toHaveLength(3)
  main.instead.readPiece = reading
  // Nothing else in this test asks again, so the readings can only come from this event.
  main.tell('onShutdownCancelled', undefined)
  await expect.poll(() => store.getState().pieces.filter(({ inProgress }) => inProgress)).toEqual([])
})

test.each(['local-only processing is switched off', 'the key is replaced'])(
  'commitments that had to wait are looked for as soon as %s',
  async (change) => {
    const { setSettings } = await import('../settings/saveSettings.ts')
    const routing = routed('openai', 'gpt', 'active', 'commitment_extraction')
    // `localOnly` is true in the first case, which keeps the remote model from being used. In the
    // second it is false, and the rejected request below stands for the unusable key.
    main.base.putDoc('settings', 'app', null, { routing, localOnly: change.startsWith('local') })
    await setSettings({})
    main.instead.extractCommitments = () => Promise.reject(new Error('cle_illisible'))
    store.addFiles([aFile('mail.txt', { date: new Date().toISOString().slice(0, 19) })], 'local-folder')
    await settled()

    main.instead.extractCommitments = () => []
    // The model would answer by now, but a change that has nothing to do with the obstacle must
    // not set the search off.
    await setSettings({ firmName: 'Cabinet Morel' })
    await settled()
    expect(store.getState().pieces[0]?.commitments).toBeUndefined()

    if (change.startsWith('the key')) {
      // A higher revision of the same secret is what tells the replaced key from the old one.
      routing.connections.openai!.credential = { secretRef: 'model-key:openai', revision: 2 }
      main.base.putDoc('settings', 'app', null, { routing })
    }
    // For the first case this is the change itself. For the second the value is off already, and
    // the call follows the new routing put in the base.
    await setSettings({ localOnly: false })
    await expect.poll(() => store.getState().pieces[0]?.commitments).toEqual([])
  },
)

test('what a model can do nothing with is not sent again at each visit, but to another one, or when the user wants it', async () => {
  const { setSettings } = await import('../settings/saveSettings.ts')
  const { reindex } = await import('./rereadFolder.ts')
  const use = async (model: string) => {
    const routing = routed('openai', model, 'active', 'commitment_extraction')
    // Builds on the routing of the line before, so that texts and scans both go to the same model.
    const both = routed('openai', model, 'active', 'document_reading', routing)
    main.base.putDoc('settings', 'app', null, { routing: both })
    await setSettings({})
  }
  const count = () => asked('extractCommitments').length + asked('readPiece').length
  await use('small')
  main.instead.extractCommitments = () => null
  main.instead.readPiece = () => null
  const files = [aFile('a.txt'), aFile('b.txt'), aScan('c.jpg')].map((file) => {
    // Dated today, so that age is no reason for leaving them out of a backlog. Only the vain
    // attempt can be.
    return { ...file, date: `${store.getState().today}T08:00:00` }
  })
  store.addFiles(files, 'local-folder')
  await expect.poll(() => store.getState().pieces.filter(({ askedInVain }) => askedInVain)).toHaveLength(3)
  for (let visit = 0; visit < 3; visit++) {
    await store.openSite(gare.id)
    await store.openSite(parc.id)
    store.addFiles(files, 'indexing')
    await settled()
  }
  // Three files, asked about once each. Three visits with a full pass over the folder add nothing
  // to that.
  expect(count()).toBe(3)
  await use('large')
  // The vain attempt counts for the model that made it, so another model gets all three: 3 + 3 =
  // 6.
  await expect.poll(count).toBe(6)
  await expect.poll(() => store.getState().pieces.every(({ askedInVain }) => askedInVain?.endsWith('large'))).toBe(true)

  await reindex(true)
  store.addFiles(files, 'indexing')
  // The model is still the same, but rereading at the user's wish clears the way for three more
  // requests.
  await expect.poll(count).toBe(9)
})

test('no model is asked about a mail that one has found to be about something else, nor about what came with it', async () => {
  const { setSettings } = await import('../settings/saveSettings.ts')
  const { applyJudged } = await import('./applyJudgments.ts')
  const date = `${store.getState().today}T08:00:00`
  // Puts a file into the folder of one mail, which is how the attachments are known to belong to
  // it.
  const inMail = (file: IndexedFile) => ({ ...file, date, path: `/chantiers/Parc/Emails/Vos papiers/${file.name}` })
  const mail = inMail(aFile('message.eml', { kind: 'email' }))
  store.addFiles([mail], 'indexing')
  // Comes before any model is switched on below, so the verdict is in place when the first request
  // could be made.
  applyJudged({ siteId: parc.id, path: mail.path, revision: revisionOf(mail), patch: { aboutSite: 0.02 } })

  const routing = routed('openai', 'm', 'active', 'commitment_extraction')
  const both = routed('openai', 'm', 'active', 'document_reading', routing)
  main.base.putDoc('settings', 'app', null, { routing: both })
  main.instead.extractCommitments = () => []
  main.instead.readPiece = () => ({ ...reading(), kindPending: true })
  await setSettings({})
  store.addFiles([inMail(aFile('a.txt')), inMail(aScan('b.jpg')), aFile('c.txt'), aScan('d.jpg')], 'local-folder')
  await expect.poll(() => store.getState().pieces.filter(({ inProgress }) => inProgress)).toEqual([])
  await settled()
  const about = asked('extractCommitments').map(({ args }) => (args[1] as CommitmentsInput).piece.title)
  expect(about).toEqual(['c'])
  // Both scans are read, since reading is not what being off topic prevents. `at(-5)` picks the
  // letter before ".jpg", and the third argument is true only for the scan that came with the
  // mail.
  expect(asked('readPiece').map(({ args }) => [String(args[1]).at(-5), args[2]])).toEqual([
    ['b', true],
    ['d', false],
  ])
  // Both readings leave the kind pending, but only d.jpg is asked about. The scan from the mail is
  // off topic.
  expect(asked('judgeKind')).toHaveLength(1)
})

test('a treatment that is switched off in the middle of a backlog loses no piece', async () => {
  const { setSettings } = await import('../settings/saveSettings.ts')
  const use = async (state: 'active' | 'proposed') => {
    const routing = routed('openai', 'm', state, 'commitment_extraction')
    main.base.putDoc('settings', 'app', null, { routing })
    await setSettings({})
  }
  await use('active')
  let left = 3
  // Three answers, then "pending", which is no result: the other five of the eight pieces stay
  // unsearched. The turn that never comes keeps the queue from trying them again by itself.
  main.instead.extractCommitments = () => (left-- > 0 ? [] : 'pending')
  main.instead.modelTurn = never
  const date = `${store.getState().today}T08:00:00`
  store.addFiles(
    Array.from({ length: 8 }, (_, at) => aFile(`${at}.txt`, { date })),
    'indexing',
  )
  await settled()
  const searched = () => store.getState().pieces.filter(({ commitments }) => commitments).length
  expect(searched()).toBe(3)
  // Switching the treatment off must not make the five look as if they had been searched, or
  // switching it on again would not bring the count to eight.
  await use('proposed')
  main.instead.extractCommitments = () => []
  await use('active')
  await expect.poll(searched).toBe(8)
})

test('the journal names the model that found a commitment, not the one that writes worksheets', async () => {
  const { setSettings } = await import('../settings/saveSettings.ts')
  // The inner call sends the rest to gpt, the outer one only the search for commitments to small,
  // so a journal that took the wrong route would name gpt.
  const routing = routed('ollama', 'small', 'active', 'commitment_extraction', routed('openai', 'gpt'))
  main.base.putDoc('settings', 'app', null, { routing })
  await setSettings({})
  main.instead.extractCommitments = () => [{ description: 'Poser', owner: 'Paul', disposition: 'new-action' }]
  store.addFiles([aFile('mail.txt')], 'local-folder')
  await expect.poll(() => store.getState().journal[0]?.tools).toEqual(['ollama:small'])
})

test.each([
  ['archived', () => store.changeSiteLifecycle(parc.id, 'archive'), [true]],
  ['removed', () => store.deleteSite(parc.id).catch(() => {}), []],
])('a site with a long backlog of scans can be %s at the second attempt', async (_, attempt, archived) => {
  const answers: (() => void)[] = []
  main.instead.readPiece = (siteId) =>
    main.sites.work(siteId, () => new Promise((resolve) => answers.push(() => resolve(reading()))))
  store.addFiles(
    ['a', 'b', 'c', 'd', 'e', 'f'].map((name) => aScan(`${name}.jpg`)),
    'local-folder',
  )
  // Gives [false] for a site that is there, [true] for an archived one and an empty list for one
  // that is gone.
  const left = () => main.sites.list().flatMap(({ id, archivedAt }) => (id === parc.id ? Boolean(archivedAt) : []))
  await attempt()
  expect(left()).toEqual([false])
  // Releases only the readings already begun. Any that the queue started afterwards would stay
  // open and block the second attempt as well.
  for (const answer of answers.splice(0)) answer()
  await settled()
  await attempt()
  expect(left()).toEqual(archived)
})
