/*
 * Drives the background judging of files from end to end: files are handed over, a local provider
 * answers from a script, and the tests look at the requests made, the judgments stored and the
 * events sent to the window. Every test starts its own models, site and event list. Since the work
 * goes on after `judgeLater` returns, tests wait by polling, or through `drained`, before they
 * assert. Several of them hold the provider's replies back to change something while requests are
 * under way.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { revisionOf } from '../../core/fileRevision.ts'
import type { FileJudgedEvent, IndexedFile, RegisterRow, WorkbookList } from '../../core/intakeRecords.ts'
import type { Page } from '../../desktop/shell.ts'
import { materialOf, scriptedModel } from '../../scenarios/scriptedModel.ts'
import { setWindow, sites } from '../app/engine.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { readRouting } from '../models/allowTreatment.ts'
import { assignTreatment } from '../models/activateOrRemoveConnections.ts'
import { type Models, startModels } from '../models/testing/startModels.ts'
import { Reply } from '../models/testing/standInProviders.ts'
import { connectionsChanged } from '../models/modelTurns.ts'
import { judgedKind, judgeLater, judgeOwed, judgmentsFollow } from './judgingQueue.ts'
import { owedTo } from './owedJudgments.ts'
import { analysisRequests } from './analysisRequests.ts'

let models: Models
let siteId: string
let told: FileJudgedEvent[]

beforeEach(async () => {
  models = await startModels()
  models.providers.script = scriptedModel
  await models.activate('openai', ['commitment_extraction'])
  siteId = sites().open(models.home).id
  told = []
  // Only `send` is needed of a page. The channel name is ignored, so everything sent lands in
  // `told`.
  setWindow(() => ({ send: (_: string, event: FileJudgedEvent) => told.push(event) }) as unknown as Page)
})
afterEach(() => {
  shutdownWork.cancel()
  setWindow(() => null)
  models.stop()
})

const PLAN = 'Coupe AA sur la cage C, échelle 1/50, indice B, avec le calepinage des garde-corps.'
/**
 * The current date keeps files from counting as too old in an index pass.
 */
const TODAY = new Date().toISOString().slice(0, 19)
const wanted = () => true

/**
 * Overrides come last, so a test names only what matters to it. The default text is long enough to
 * be judged.
 */
function aFile(name: string, file: Partial<IndexedFile> = {}): IndexedFile {
  const path = join(models.home, name)
  return { name, path, size: 1, date: TODAY, ext: '', kind: 'note', text: PLAN, pages: 1, toRead: false, ...file }
}

function aRow(ref: string, statusCell: string, status: RegisterRow['status'] = 'open'): RegisterRow {
  return { ref, description: `Action ${ref}`, tradeCode: 'GO', owner: 'Rozec', deadline: '', status, statusCell }
}

/**
 * Names of the requests made so far. They add up over a whole test, because `drained` takes out
 * only its own.
 */
const asked = () => models.providers.work().map(({ name }) => name)
/**
 * A judgment is stored under the site and the file's revision, so a change of revision makes this
 * false.
 */
const isStored = (file: IndexedFile) => models.base.hasDoc('judgment', `${siteId}|${revisionOf(file)}`)
const until = (holds: () => boolean) => expect.poll(holds).toBe(true)

/** Hands over one more file and waits for it, and for all that had started before it. */
async function drained(): Promise<void> {
  // The random name gives a revision that cannot have been stored before, so this file really has
  // to go through the queue.
  const last = aFile(`last ${Math.random()}`, { text: 'Une note qui ne dit rien de particulier, et rien d’autre.' })
  judgeLater(last, siteId, wanted)
  // A stored judgment shows that its turn has come. Files that started earlier may still be at
  // work, which the running executions tell.
  await until(() => isStored(last) && !JSON.stringify(models.base.listDocs('execution')).includes('running'))
  // Replaces the content of the array in place, without the requests about the extra file, so that
  // tests count only their own.
  models.providers.calls.splice(0, Infinity, ...models.providers.work().filter(({ text }) => !text.includes(last.name)))
}

function aList(rows: RegisterRow[], kind: WorkbookList['kind'] = 'actions'): WorkbookList {
  return { sheet: 'Suivi', headings: 'n° | action | etat', kind, rows }
}

test('a kind, a mail’s site and a register’s cells are judged, each once', async () => {
  // Only three cells are to be asked about. The second sheet's cells replace the first's for A-012
  // and A-013, and the closed row, the reference found at two places and the list of another kind
  // are left out.
  const lists = [
    aList([aRow('A-012', 'en cours'), aRow('A-013', 'terminé'), aRow('A-014', 'soldé', 'closed')]),
    // The next meeting's sheet. Two flats have the same defect.
    aList([aRow('A-012', ' livré, PV reçu '), aRow('A-013', 'en attente du PV'), aRow('', 'terminé')]),
    aList(['B1', 'B2'].map((place) => ({ ...aRow('A-020', 'posé'), place }))),
    aList([aRow('A-015', 'payé')], 'other'),
  ]
  // The last file has no patch below: it is judged like the others, but nothing is told when
  // nothing is found.
  const files = [
    aFile('scan0042.pdf'),
    aFile('Emails/a/message.eml', { kind: 'email', subject: 'Offre', text: `Pour un autre chantier. ${PLAN}` }),
    aFile('suivi.xlsx', { lists }),
    aFile('mot.txt', { text: 'Penser à rappeler le gardien avant vendredi midi.' }),
  ]
  const closing = { description: 'Action A-012', owner: 'Rozec', tradeCode: 'GO', actionRef: 'A-012', verified: 0.97 }
  const patches = [
    { kind: 'plan' },
    { aboutSite: 0.03 },
    {
      commitments: [
        { ...closing, disposition: 'close-action' },
        { ...closing, disposition: 'close-action', description: 'Action ', actionRef: '' },
      ],
    },
  ]
  // Patches and files are paired by position.
  const events = patches.map((patch, i) => ({ siteId, path: files[i]!.path, revision: revisionOf(files[i]!), patch }))
  // The second round must tell the same events from what is stored, while the list of requests
  // stays at the same four.
  for (const pass of ['watch', 'index'] as const) {
    for (const file of files) judgeLater(file, siteId, wanted, pass)
    await drained()
    // Sets, because two files at a time may finish in either order. `splice` empties the list for
    // the next round.
    expect(new Set(told.splice(0))).toEqual(new Set(events))
    expect(asked().toSorted()).toEqual(['Chantier', 'Genre', 'Genre', 'Statuts'])
  }
  const cells = models.providers.work().find(({ name }) => name === 'Statuts')!
  // The cells arrive trimmed, and the finished row without a reference is asked about too.
  expect(materialOf(cells).state).toEqual({ cells: ['livré, PV reçu', 'en attente du PV', 'terminé'] })
})

test('what is not worth a question is not asked about', async () => {
  // 200 days is too old for an index pass. The end of the test hands the same file over as a watch
  // would, and then it is judged.
  const old = aFile('old.pdf', { date: new Date(Date.now() - 200 * 86_400_000).toISOString().slice(0, 19) })
  judgeLater(old, siteId, wanted, 'index')
  // 41 characters with the spaces but 39 without: the length is measured on the trimmed text.
  judgeLater(aFile('short.pdf', { text: ` ${'x'.repeat(39)} ` }), siteId, wanted)
  judgeLater(aFile('plan.pdf', { kind: 'plan' }), siteId, wanted)
  judgeLater(aFile('Courrier/a/message.eml', { kind: 'email' }), siteId, wanted)
  // Without a site there is nothing to compare the mail with.
  judgeLater(aFile('Emails/a/message.eml', { kind: 'email' }), null, wanted)
  judgeLater(aFile('left.pdf'), siteId, () => false)
  models.base.putDoc('site', 'tutorial', 'tutorial', { id: 'tutorial', tutorial: true })
  judgeLater(aFile('example.pdf'), 'tutorial', wanted)
  // Files take their turns in order, so once the extra file is through, a request for one of these
  // would have been recorded.
  await drained()
  expect(asked()).toEqual([])
  judgeLater(old, siteId, wanted)
  await until(() => isStored(old))
})

test('a file that was moved is not judged again', async () => {
  // Accents and an emoji in the folder's name put the renaming of stored keys to the test.
  const file = aFile('Été 🏗/scan0042.pdf')
  judgeLater(file, siteId, wanted)
  await drained()
  const moved = { ...file, path: join(models.home, 'Plans/scan0042.pdf') }
  judgmentsFollow(siteId, file.path, moved.path)
  // The revision depends on the path, so the judgment must leave the old key and be found under
  // the new one.
  expect([isStored(file), isStored(moved)]).toEqual([false, true])
})

test('a file that a second pass hands over is judged once, and one that changed is told of as it is now', async () => {
  // While replies are held, two requests are out and the third file waits for its turn.
  const held = models.providers.hold()
  let pass = 1
  const files = ['a', 'b', 'c'].map((name) => aFile(name))
  for (const file of files) judgeLater(file, siteId, () => pass === 1)
  await until(() => asked().length === 2)
  // From here the first pass wants nothing more. The files survive only if the second hand-over
  // replaces their `stillWanted`.
  pass = 2
  const changed = aFile('b', { text: `CCTP du lot serrurerie. ${PLAN}` })
  for (const file of [...files, changed]) judgeLater(file, siteId, () => pass === 2)
  held.release()
  await drained()
  // One request each for a, b and c, and one for the changed b.
  expect(asked()).toHaveLength(4)
  // The outdated verdict on b is stored under its own revision, yet the list below has no 'b
  // plan': only the latest revision is told.
  expect([...files, changed].every(isStored)).toBe(true)
  expect(told.map(({ path, patch }) => `${path.at(-1)} ${patch.kind}`).sort()).toEqual([
    'a plan',
    'b contract',
    'c plan',
  ])
})

test('what was found beside a failure is told but not stored, and asked again by itself', async () => {
  const file = aFile('Emails/a/message.eml', { kind: 'email', lists: [aList([aRow('A-012', 'terminé')])] })
  // Only the question about the site fails; the one about the register's cells gets its answer.
  models.providers.script = (call) => (call.name === 'Chantier' ? new Reply(503) : scriptedModel(call))
  judgeLater(file, siteId, wanted)
  await until(() => told.length === 1)
  expect(told).toMatchObject([{ patch: { commitments: [{ actionRef: 'A-012' }] } }])
  // Storing a partial result would keep the failed question from being asked again.
  expect(isStored(file)).toBe(false)
  expect(readFileSync(models.journal, 'utf8')).toContain('modèle: model_upstream_503')
  models.providers.script = scriptedModel
  // Nothing hands the file over a second time: the change of connections alone sets off the new
  // attempt.
  connectionsChanged()
  await until(() => isStored(file))
})

test('a closing that is called off has the judging go on', async () => {
  const held = models.providers.hold()
  const files = ['a', 'b', 'c', 'd'].map((name) => aFile(name))
  for (const file of files) judgeLater(file, siteId, wanted)
  // Two are out and two wait, so both states go through the closing.
  await until(() => asked().length === 2)
  shutdownWork.endWaits()
  // Called off before the replies are released, so the held requests finish in an application that
  // stays open.
  shutdownWork.cancel()
  held.release()
  await until(() => files.every(isStored))
})

test('what was left to judge is found again at the next visit', async () => {
  const held = models.providers.hold()
  let isOpen = true
  const files = ['a', 'b', 'c', 'd'].map((name) => aFile(name))
  for (const file of files) judgeLater(file, siteId, () => isOpen)
  // Files count as owed before any reply has come.
  await until(() => owedTo(siteId).length === files.length)
  isOpen = false
  held.release()
  await drained()
  // Not even the two that had been asked are stored, because their site was left before the answer
  // came.
  expect(files.some(isStored)).toBe(false)
  judgeOwed(siteId, wanted)
  // Renames d to de while it is still owed, so the judgment has to end up under the new path.
  judgmentsFollow(siteId, files[3]!.path, `${files[3]!.path}e`)
  files[3] = aFile('de')
  await until(() => files.every(isStored))
  expect(told.map(({ path }) => path).toSorted()).toEqual(files.map(({ path }) => path))
  expect(owedTo(siteId)).toEqual([])
})

test('an answer of no use is not asked for again, except of another model or when the user wants it', async () => {
  const file = aFile('scan.pdf')
  const judged = async (pass: 'index' | 'anew') => {
    judgeLater(file, siteId, wanted, pass)
    await drained()
    return asked().length
  }
  // The useless answer is for this file alone. `drained` needs a proper one for its extra file, or
  // it would never end.
  models.providers.script = (call) => (call.text.includes('scan.pdf') ? 'Un plan.' : scriptedModel(call))
  // Running totals: the second index pass adds no request, and the explicit wish adds one.
  expect([await judged('index'), await judged('index'), await judged('anew')]).toEqual([1, 1, 2])
  models.providers.script = scriptedModel
  await models.activate('ollama')
  const { assignments, connections } = readRouting(models.base)
  const { revision } = assignments.commitment_extraction
  const connectionId = Object.keys(connections).find((id) => id.includes('ollama'))!
  // The routing is read just before, because the assignment takes the revision it starts from.
  assignTreatment(models.base, 'commitment_extraction', { kind: 'connection', connectionId }, revision, '')
  // Another model has not failed on this file yet, so an ordinary index pass may ask again.
  expect(await judged('index')).toBe(3)
  // The useless answers told nothing; the single event comes from the new model.
  expect(told).toMatchObject([{ patch: { kind: 'plan' } }])
})

test('the kind of a scan is asked for once it has a text', async () => {
  const kindOf = (text: string) => analysisRequests.judgeKind(join(models.home, 'scan.pdf'), text)
  // The second text is too short to be worth a question, which gives null.
  expect([await kindOf(PLAN), await kindOf('Trop court.')]).toEqual(['plan', null])
  // A valid choice, but 0.59 is not sure enough to be kept.
  models.providers.script = () => ({ kind: { choice: 'plan', confidence: 0.59 } })
  expect(await kindOf(PLAN)).toBeNull()
  models.providers.script = () => new Reply(500)
  // A failing provider is told apart from an unsure answer: 'pending' rather than null.
  expect(await kindOf(PLAN)).toBe('pending')
  // A path outside the site is rejected, even with a text that could be judged.
  await expect(analysisRequests.judgeKind('/etc/passwd', PLAN)).rejects.toThrow('chemin_non_autorise')
})

test('a key that is refused is not tried for each file that waits, and all are judged with the next one', async () => {
  models.providers.script = () => new Reply(401)
  const files = Array.from({ length: 20 }, (_, i) => aFile(`${i}.pdf`))
  for (const file of files) judgeLater(file, siteId, wanted)
  await until(() => readFileSync(models.journal, 'utf8').includes('modèle: model_upstream_401'))
  expect(await judgedKind('scan.png', PLAN)).toBe('pending')
  // Two files may be out before the first refusal is known. The other eighteen and the scan add no
  // request.
  expect(asked().length).toBeLessThanOrEqual(2)
  models.providers.script = scriptedModel
  connectionsChanged()
  await until(() => files.every(isStored))
})

test('a routing that cannot be read is journalled once, not for each file', async () => {
  models.base.putDoc('settings', 'app', null, { routing: 'damaged' })
  let turns = 0
  // Counts the turns while always agreeing, so the wait below ends once all three files have had
  // theirs.
  for (const name of ['a', 'b', 'c']) judgeLater(aFile(name), siteId, () => ++turns > 0)
  await until(() => turns === 3)
  // Each of the three meets the same failure, and the repeats stay out of the journal.
  expect(readFileSync(models.journal, 'utf8').match(/jugement:/g)).toHaveLength(1)
})
