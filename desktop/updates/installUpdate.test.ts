/*
 * Drives the updater from the check of a feed to the start of the new version, with a small
 * installed version and a local feed in a temporary folder. Before each test the folder, the feed,
 * the launcher and the installation are made anew. A test publishes versions, plays one or several
 * runs of the installed version on the same folder, and then looks at the events told, the
 * requests that the feed has seen, the marks and the version that the launcher starts.
 */
import { generateKeyPairSync } from 'node:crypto'
import {
  appendFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { feedAt } from '../../main/start/fetchUpdateFeed.ts'
import { type LocalFeed, startFeed } from '../../scenarios/standInFeed.ts'
import { installSmallVersion, marksOf, startLauncher, writeSmallVersion } from '../../scenarios/smallVersions.ts'
import { signArchive } from '../../scripts/packaging/updateArchive.ts'
import { Emitter } from '../emitter.ts'
import type { Channel, UpdateEvent } from '../shell.ts'
import { bringIn } from './downloadUpdate.ts'
import { feedFileName, newestRelease, OWN_TARGET } from './updateFeed.ts'
import { Installation } from './installation.ts'
import { startUpdater } from './installUpdate.ts'

const LATEST = feedFileName('latest', OWN_TARGET)

let home: string
let feed: LocalFeed
let launcher: string
let installation: Installation
beforeEach(async () => {
  // The space and the accents get into the paths of the feed, the installation and the commands,
  // so a step that mishandles them fails here.
  home = mkdtempSync(join(tmpdir(), 'quillbeam été-'))
  feed = await startFeed(join(home, 'feed'))
  launcher = installSmallVersion(join(home, 'Quillbeam'))
  installation = new Installation(join(home, 'Quillbeam', 'versions', '1.0.0'), '1.0.0')
})
afterEach(() => {
  feed.close()
  rmSync(home, { recursive: true })
})

/**
 * Answers the path of the archive. `check` is source code that the version runs as its self-check,
 * so a test decides there how it is judged.
 */
const publish = (version: string, channel?: Channel, check?: string): Promise<string> =>
  feed.publish(writeSmallVersion(join(home, 'made', version), { check }), channel)
const downloads = (): string[] => feed.requests.filter((name) => name.endsWith('.zst'))

/** One run of the installed version. */
function run(publicKey = feed.publicKey) {
  // In the order told. Tests count from the end, since a refusal, for one, tells a warning just
  // before its error.
  const events: UpdateEvent[] = []
  const emitter = new Emitter()
  const shell = { on: emitter.on.bind(emitter), quit: () => emitter.emit('will-quit') }
  const compiled = join(home, 'compiled')
  const tell = (event: UpdateEvent): number => events.push(event)
  const updater = startUpdater({ shell, installation, feed: feedAt(feed.address, publicKey), compiled, tell })
  /** How a check has ended, its download included. */
  async function outcome(channel: Channel = 'latest'): Promise<UpdateEvent | undefined> {
    await updater.check(channel)
    // The check ends when the feed has answered, while a download goes on. Until that has ended,
    // the last event stays `available`.
    await expect.poll(() => events.at(-1)?.type).not.toBe('available')
    return events.at(-1)
  }
  return { events, updater, outcome, quit: shell.quit }
}

test('a version is fetched once however often one asks, and installs at the quit', async () => {
  const archive = await publish('1.1.0')
  // The archive is reached only through a redirect, which the download has to follow.
  renameSync(archive, join(feed.folder, 'elsewhere'))
  feed.mishaps.set(basename(archive), (response) => response.writeHead(302, { location: 'elsewhere' }).end())
  const { events, updater, outcome } = run()
  await Promise.all([updater.check('latest'), updater.check('latest')])
  expect(await outcome()).toEqual({ type: 'downloaded', version: '1.1.0' })
  expect(await outcome()).toEqual({ type: 'downloaded', version: '1.1.0' })
  // The third check still falls into the download and is told `available` again. The fourth finds
  // the mark `ready`, so the archive is requested once for four checks.
  expect([events[2], downloads().length]).toEqual([{ type: 'available', version: '1.1.0' }, 1])

  // That run never quit: the old version starts, and knows of the new one without a network.
  feed.close()
  // The mark `ready` alone does not change what the launcher starts; that takes a quit, as the
  // last lines show.
  expect(await startLauncher(launcher).said).toBe('1.0.0 runs')
  const later = run()
  expect(later.events).toEqual([{ type: 'downloaded', version: '1.1.0' }])
  expect(await later.outcome()).toEqual({ type: 'error', message: 'fetch failed' })
  later.quit()
  expect(await startLauncher(launcher).said).toBe('1.1.0 runs')
})

function changeOneBit(path: string, place: (bytes: Buffer) => number): void {
  const bytes = readFileSync(path)
  // Flips the lowest bit and keeps the length. In the feed this turns the first 1.1.0 into 0.1.0,
  // which still reads as a version; in the archive the size still fits, so only the hash can tell.
  bytes[place(bytes)]! ^= 1
  writeFileSync(path, bytes)
}

/**
 * Puts a properly signed file in the place of the one that is asked for. Its signature holds, so
 * it has to be refused for the channel or system it names.
 */
const asLatest = (name: string): void => renameSync(join(feed.folder, name), join(feed.folder, LATEST))
const stranger = generateKeyPairSync('ed25519').privateKey

test.each<[string, string, (archive: string) => unknown]>([
  ['another key', 'update_signature_invalid', (archive) => signArchive(archive, 'latest', stranger)],
  [
    'one bit of the feed changed',
    'update_signature_invalid',
    () => changeOneBit(join(feed.folder, LATEST), (bytes) => bytes.indexOf('1.1.0')),
  ],
  ['one bit of the archive changed', 'update_digest_mismatch', (archive) => changeOneBit(archive, () => 99)],
  ['a longer archive', 'update_digest_mismatch', (archive) => appendFileSync(archive, '.')],
  [
    'the other channel’s file',
    'update_feed_invalid',
    async (archive) => asLatest(basename(await signArchive(archive, 'beta', feed.privateKey))),
  ],
  [
    'another system’s file',
    'update_feed_invalid',
    async (archive) => {
      const other = archive.replace(OWN_TARGET, 'win32-arm64')
      renameSync(archive, other)
      asLatest(basename(await signArchive(other, 'latest', feed.privateKey)))
    },
  ],
  ['a hotel’s welcome page', 'update_feed_invalid', () => writeFileSync(join(feed.folder, LATEST), '<html>')],
  ['no archive', 'HTTP 404', (archive) => rmSync(archive)],
  [
    'a download cut off',
    'fetch failed',
    (archive) => feed.mishaps.set(basename(archive), (response) => response.write('half', () => response.destroy())),
  ],
])('%s installs nothing: %s', async (_what, message, spoil) => {
  // The self-check of the spoilt version would write this file. That it is missing at the end
  // shows that nothing from the archive was run.
  const ran = join(home, 'ran')
  await spoil(await publish('1.1.0', 'latest', `(await import('node:fs')).writeFileSync(${JSON.stringify(ran)}, '')`))
  const { outcome, quit } = run()
  expect(await outcome()).toEqual({ type: 'error', message })
  // A quit after a failed download must not move a mark either.
  quit()
  expect([marksOf(launcher), readdirSync(installation.versions)]).toEqual([{ current: '1.0.0' }, ['1.0.0']])
  expect([existsSync(ran), existsSync(installation.incoming)]).toEqual([false, false])
})

test('older versions are not fetched, and a beta only on its channel', async () => {
  const { outcome } = run()
  await publish('1.1.0-beta.2', 'beta')
  // One is older, one is a beta of the running version and so comes before it, and one is the
  // running version itself.
  for (const version of ['0.9.9', '1.0.0-beta.9', '1.0.0']) {
    await publish(version)
    expect(await outcome()).toEqual({ type: 'not-available' })
  }
  expect(downloads()).toEqual([])
  expect(await outcome('beta')).toEqual({ type: 'downloaded', version: '1.1.0-beta.2' })
  // The parts of a beta number compare as numbers: beta.10 is newer than the beta.2 that is ready,
  // though it would sort before it as text.
  await publish('1.1.0-beta.10', 'beta')
  expect(await outcome('beta')).toEqual({ type: 'downloaded', version: '1.1.0-beta.10' })
})

test('a version that fails its self-check is not fetched again, and goes with the next start', async () => {
  await publish('1.1.0', 'latest', `console.error('smoke: FAIL — no page was read\\nthe journal'); process.exit(1)`)
  const refused = { type: 'error', message: 'update_version_refused' }
  const first = run()
  expect(await first.outcome()).toEqual(refused)
  // The verdict is the one line that begins with `smoke:`, so the journal after it is not in the
  // warning.
  expect(first.events.at(-2)).toEqual({ type: 'warning', message: 'smoke: FAIL — no page was read' })
  // Made before the second run starts, because a client tidies as it is constructed: 1.1.0 is
  // named by no mark that keeps a version, so its folder goes, and the compiled code with it.
  mkdirSync(join(home, 'compiled'))
  const { outcome } = run()
  expect([await outcome(), downloads().length]).toEqual([refused, 1])
  // The mark `refused` bars only the version it names, not a newer one.
  await publish('1.1.1')
  expect(await outcome()).toEqual({ type: 'downloaded', version: '1.1.1' })
  expect([readdirSync(installation.versions), existsSync(join(home, 'compiled'))]).toEqual([['1.0.0', '1.1.1'], false])
})

test.each(['SIGKILL', 'SIGTERM', 'SIGHUP'])('a self-check that was ended by %s refuses nothing', async (signal) => {
  await publish('1.1.0', 'latest', `process.kill(process.pid, '${signal}')`)
  expect(await run().outcome()).toEqual({ type: 'error', message: 'update_check_interrupted' })
  expect(marksOf(launcher)).toEqual({ current: '1.0.0' })
})

// Status 1 may mean an end from outside, so it is excused twice; the third time the count is 3,
// above the limit of 2, and the version is refused. Status 3 is a fault at once.
test.each([
  // Windows names no signal: whoever is ended there leaves this status.
  ['1', ['update_check_interrupted', 'update_check_interrupted', 'update_version_refused'], 'status 1'],
  ['3', ['update_version_refused'], 'status 3'],
])('a self-check that ends with status %s, without a word, is judged: %j', async (status, messages, why) => {
  await publish('1.1.0', 'latest', `process.exit(${status})`)
  for (const message of messages) {
    const { events, outcome } = run()
    expect(await outcome()).toEqual({ type: 'error', message })
    if (message === 'update_version_refused')
      expect(events.at(-2)).toMatchObject({ message: expect.stringContaining(why) })
  }
})

test('a download that stands still is given up', async () => {
  feed.mishaps.set(basename(await publish('1.1.0')), (response) => response.write('half'))
  const source = feedAt(feed.address, feed.publicKey)!
  const release = await newestRelease(source, 'latest')
  // Called directly to shorten the permitted standstill to 300 ms; a run would wait for the full
  // minute.
  await expect(bringIn(installation, source, release, 300)).rejects.toThrow('update_download_timeout')
})

test('without a key, or a place for the new version, it does not call itself up to date', async () => {
  await publish('1.1.0')
  expect(await run('').outcome()).toEqual({ type: 'error', message: 'update_configuration_missing' })
  expect(feed.requests).toEqual([])
  // A folder of this name makes writing the mark `ready` fail, whatever rights the user has. The
  // download itself succeeds, yet the outcome must be an error.
  mkdirSync(join(home, 'Quillbeam', 'ready.tmp'))
  expect(await run().outcome()).toEqual({ type: 'error', message: expect.stringContaining('EISDIR') })
})

// The path beside each stage appears once that stage has been reached: the archive as its first
// bytes are written, a file as it is unpacked, the version's folder just before its self-check.
test.each([
  ['downloading', 'incoming/archive'],
  ['unpacking', 'incoming/unpacked/many/0'],
  ['checking', 'versions/1.1.0'],
])(
  'killed while %s, the old version runs and fetches the new one again',
  async (stage, sign) => {
    const held = join(home, 'held')
    // The self-check does not end while the file `held` exists, so the version cannot become ready
    // before the kill.
    const check = `while ((await import('node:fs')).existsSync(${JSON.stringify(held)})) await (await import('node:timers/promises')).setTimeout(50)
    console.log('smoke: OK 1.1.0')`
    const made = writeSmallVersion(join(home, 'made', '1.1.0'), { check })
    mkdirSync(join(made, 'many'))
    // With 400 files there is still much to unpack when the first one is seen.
    for (let file = 0; file < (stage === 'unpacking' ? 400 : 1); file++)
      writeFileSync(join(made, 'many', String(file)), '.')
    const archive = basename(await feed.publish(made))
    writeFileSync(held, '')
    if (stage === 'downloading') feed.mishaps.set(archive, (response) => response.write('half'))
    // Run by the installed version, but only where FETCH is set, so the later starts just say who
    // runs. The wait has no time limit and blocks the main thread: no later step, such as a rename
    // or a mark, can follow.
    const work = `if (process.env.FETCH) {
    // It stands still where it is to be killed, however late the test looks.
    const { existsSync } = await import('node:fs')
    const look = () => existsSync(${JSON.stringify(join(home, 'Quillbeam', sign))}) ? Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0) : setImmediate(look)
    look()
    const feed = (await load('main/start/fetchUpdateFeed.ts')).feedAt('${feed.address}', '${feed.publicKey}')
    const { UpdateClient } = await load('desktop/updates/findUpdate.ts')
    await new UpdateClient(installation, feed, ${JSON.stringify(join(home, 'compiled'))}, () => {}).check('latest')
  }`
    installSmallVersion(join(home, 'Quillbeam'), { work })

    const fetching = startLauncher(launcher, { FETCH: '1' })
    await expect.poll(() => existsSync(join(home, 'Quillbeam', sign))).toBe(true)
    fetching.killAll()
    await fetching.said
    // Whatever the kill has left on the disk, no mark names it, so the launcher does not start it.
    expect([await startLauncher(launcher).said, marksOf(launcher)]).toEqual(['1.0.0 runs', { current: '1.0.0' }])

    feed.mishaps.clear()
    rmSync(held)
    // Killed while checking, 1.1.0 has its whole folder among the versions already. Without a mark
    // it counts as a leftover: the new client removes it and downloads the version again.
    const { outcome, quit } = run()
    expect(await outcome()).toEqual({ type: 'downloaded', version: '1.1.0' })
    quit()
    expect(await startLauncher(launcher).said).toBe('1.1.0 runs')
  },
  60_000,
)
