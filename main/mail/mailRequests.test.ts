/*
 * Drives linking, fetching, following and sending of mail from the request handlers down to a real
 * site folder, against a mailbox that answers over HTTP in place of Graph. Each test gets a new
 * main part, one site and one mailbox, to which `startMicrosoft` is pointed by address and token.
 * A test fills the mailbox, links the site and then fetches; its `trouble` hook can delay, break
 * or replace an answer. Results are judged by the count returned, the names under Emails, the link
 * stored with the site, the `onFetch` events and the list of requests in `asked`.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { join } from 'node:path'
import { setImmediate as turn } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MailLink } from '../../bridge/bridgeRecords.ts'
import { shutdownWork } from '../app/quitApplication.ts'
import { readFileEntry } from '../../indexer/readSiteFile.ts'
import { type MainPart, startMainPart } from '../intake/testing/startIntake.ts'
import { messageFolderName } from './mailFileNames.ts'
import { mailSetup, startMicrosoft } from './mailRequests.ts'
import { INBOX, Mailbox, TOKEN } from './testing/standInMailbox.ts'

const PARC = 'AAMk/parc='
const LEA = 'lea@etanche.example'

let main: MainPart
let mailbox: Mailbox
let site: { id: string; dir: string }
let mail: ReturnType<typeof startMicrosoft>

beforeEach(async () => {
  main = startMainPart()
  site = main.addSite('Parc')
  mailbox = await Mailbox.start()
  mail = startMicrosoft({ clientId: '', graph: mailbox.address, token: TOKEN })
})
// Tracking is stopped and the account disconnected while the mailbox still answers; the mailbox
// and the main part go last.
afterEach(async () => {
  vi.useRealTimers()
  mail.requests.trackMail(null, [])
  await mail.requests.disconnectMicrosoft()
  mailbox.stop()
  main.stop()
})

/**
 * Calling it a second time makes a new link without the delta link and `lastReceived` of the old
 * one, so the next fetch reads the whole window again. Several tests rely on that.
 */
const link = (folderId: string | null = PARC, inbox = false) =>
  mail.requests.linkMail(site.id, { folderId, folderName: 'Parc', inbox })
const fetch = async (senders = [LEA]) => (await mail.requests.fetchMail(site.id, senders)).newCount
/**
 * Read afresh at each call, since a fetch replaces the link. The cast hides that an unlinked site
 * has none.
 */
const stored = () => main.sites.get(site.id).mail as MailLink
const shelf = () => (existsSync(join(site.dir, 'Emails')) ? readdirSync(join(site.dir, 'Emails')) : [])
/**
 * Ids are compared in their encoded form, as they stand in a path, so this matches the request for
 * a message's content as well as the one for its attachments.
 */
const about = (url: URL, { id }: { id: string }) => url.pathname.includes(encodeURIComponent(id))
/**
 * A `trouble` that returns this leaves the request hanging until the fetch gives up or is aborted.
 */
const never = () => new Promise<void>(() => {})

test('the folders are listed each before those that it holds, the inbox left out where it is known', async () => {
  mailbox.receive({ folder: PARC })
  mailbox.folders.push({ id: 'AAMk/gare=', displayName: 'Gare Sud', parent: INBOX })
  const listed = async () => (await mail.requests.mailFolders()).map(({ name, depth, total }) => [name, depth, total])
  expect(await listed()).toEqual([
    ['Gare Sud', 0, 0],
    ['Chantiers', 0, 0],
    ['Résidence du Parc', 1, 1],
  ])
  // Without an answer for the inbox itself it can't be told from the other folders. It is then
  // listed like them, and Gare Sud, which lies in it, moves from depth 0 to 1.
  mailbox.trouble = (url) => (url.pathname.endsWith('/inbox') ? { status: 404 } : undefined)
  expect((await listed()).slice(0, 2)).toEqual([
    ['Boîte de réception', 0, 0],
    ['Gare Sud', 1, 0],
  ])
})

test('a site that was linked to the whole inbox goes on getting all that lies in it', async () => {
  mailbox.receive({ from: 'promo@outillage.example' })
  // The inbox is given here as the linked folder, with the `inbox` flag off. It is therefore read
  // by `readFolder`, which knows no sender filter, and the mail comes although the list of senders
  // is empty.
  await link(INBOX)
  expect(await fetch([])).toBe(1)
})

test('a message comes byte for byte with every file that was attached, and once wherever it is filed', async () => {
  // In latin1, è and é are single bytes that are not valid UTF-8. Decoding the message to text and
  // encoding it again would change them, and the comparison below would fail.
  const mime = Buffer.from('Subject: Acrot\xe8res\r\n\r\nLivr\xe9s.', 'latin1')
  const file = (name: string, more = {}) => ({ name, bytes: Buffer.from([0xff, name.length]), ...more })
  const attachments = [
    file('Plan.pdf'),
    file('plan.PDF', { large: true }),
    file('Message.eml'),
    file('../../dehors.txt'),
    file('logo.png', { inline: true }),
    file('Transféré', { type: 'itemAttachment' }),
  ]
  const message = mailbox.receive({ mime, attachments })
  // Neither this mail nor the next may count: this sender is not among the known ones, and the
  // other message is older than the sixty days, though it lies in the linked folder.
  mailbox.receive({ from: 'promo@outillage.example' })
  mailbox.receive({ folder: PARC, received: '2019-01-01T00:00:00Z' })
  await link(PARC, true)
  expect(await fetch()).toBe(1)
  const folder = join(site.dir, 'Emails', shelf()[0]!)
  // "plan.PDF" gets a number because names are compared without letter case, and "Message.eml"
  // because the message itself already takes that name. The inline logo and the attached item are
  // not written as files of their own.
  expect(Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(join(folder, name))]))).toEqual({
    'message.eml': mime,
    'Plan.pdf': attachments[0]!.bytes,
    'plan (2).PDF': attachments[1]!.bytes,
    'Message (2).eml': attachments[2]!.bytes,
    '_.._dehors.txt': attachments[3]!.bytes,
  })
  // The message now turns up among the changes of the linked folder too, but its mark is already
  // remembered from the inbox, so it isn't downloaded again.
  mailbox.move(message, PARC)
  expect(await fetch()).toBe(0)
  mailbox.markRead(message)
  expect(await fetch()).toBe(0)
  expect(shelf()).toHaveLength(1)
})

/**
 * PHOTO starts with the signature of a JPEG. LOG has the name of a text file, but its bytes FF 00
 * are no UTF-8 text.
 */
const [PHOTO, LOG] = [Buffer.from([0xff, 0xd8, 0xff]), { name: 'ATT00009.txt', bytes: Buffer.from([0xff, 0]) }]

test.each([
  ['', ''],
  ['<p>', '</p>'],
])('the words of a phone’s mail stay together around its photos %s', async (begin, end) => {
  const [above, between, below] = ['Fissure au R+2.', 'Porte du hall rayée.', 'Je reprends tout jeudi.']
  const words = [between, below].map((line) => `${begin}${line}${end}`)
  // The letter has three pieces of text with a photo between each two. Only LOG may end up beside
  // message.eml; the later pieces of text must be found again by reading the message, in their
  // order.
  mailbox.receive({ folder: PARC, written: [above!, PHOTO, words[0]!, PHOTO, words[1]!], attachments: [LOG] })
  await link()
  expect(await fetch()).toBe(1)
  const folder = join(site.dir, 'Emails', shelf()[0]!)
  // What bears such a name and is no text was somebody's file.
  expect(readdirSync(folder)).toEqual([LOG.name, 'message.eml'])
  const { text } = await readFileEntry(join(folder, 'message.eml'))
  expect(text.split(/\n+/)).toEqual([above, between, below])
})

test('a mail to two colleagues comes once into the folder that both have linked', async () => {
  const letter = (id: string) => {
    // The Message-ID stands on a continuation line, which mail headers allow, so a search that
    // looks only at the line of the header's name would miss it.
    const mime = Buffer.from(`Subject: Cage C\r\nMessage-ID:\r\n <${id}@etanche.example>\r\n\r\nBonjour`)
    return { folder: PARC, subject: 'Cage C', received: day(1), mime }
  }
  mailbox.receive(letter('un'))
  await link()
  expect(await fetch()).toBe(1)
  // Each mailbox gives it an id of its own.
  mailbox.receive(letter('un'))
  // It shares subject, day and body with the others and differs in its Message-ID, so it has to
  // count as a new message. The second copy of "un" is recognised only after its download; its
  // mark is then remembered, and the last fetch skips it from the list alone.
  mailbox.receive(letter('deux'))
  expect(await fetch()).toBe(1)
  expect(shelf()).toHaveLength(2)
  expect(await fetch()).toBe(0)
})

test('120 messages of the inbox and 2,500 of a linked folder all arrive', { timeout: 300_000 }, async () => {
  for (let count = 0; count < 2620; count++) mailbox.receive({ folder: count < 120 ? INBOX : PARC })
  await link(PARC, true)
  mail.requests.trackMail(site.id, [LEA])
  // One fetch reads at most 40 pages of 50 from the linked folder, so the first round brings 2,000
  // of them and the 120 of the inbox. It reports `more`, and since it brought something the next
  // round follows at once with the remaining 500, without waiting for the interval.
  await expect
    .poll(() => main.told('onFetch').map(({ newCount }) => newCount), { timeout: 290_000 })
    .toEqual([2120, 500])
  expect(shelf()).toHaveLength(2620)
})

test('of a sender who becomes known, the earlier mail comes too', async () => {
  // The apostrophe would end a quoted string in the filter and the plus sign would read as a space
  // in a query, so the address arrives intact only if both are escaped.
  const client = "o'neil+parc@habitat.example"
  mailbox.receive({ from: client })
  mailbox.receive()
  await link(null, true)
  expect(await fetch([LEA])).toBe(1)
  // The client isn't in the `senders` stored by the first fetch and is therefore asked for from
  // the start of the window, not from shortly before `lastReceived`.
  expect(await fetch([client, LEA])).toBe(1)
  const { received } = mailbox.receive()
  expect(await fetch([client, LEA])).toBe(1)
  // With nobody to ask for, no inbox request is made, and `lastReceived` keeps its former value
  // instead of falling back to null.
  expect(await fetch([])).toBe(0)
  expect(stored().lastReceived).toBe(received)
})

/**
 * Drops the milliseconds, which leaves the form that the fetch uses for its own dates.
 */
const day = (ago: number) => new Date(Date.now() - ago * 86_400_000).toISOString().replace(/\.\d+/, '')
const FIRMS = Array.from({ length: 25 }, (_, lot) => `lot${lot}@parc.example`)

test.each([false, true])('every sender’s mail comes and no other, the filter ignored: %s', async (ignored) => {
  mailbox.ignoresFilters = ignored
  // The mails bear "Lot0@…" while the senders are given as "lot0@…", so a comparison that minds
  // letter case would find none.
  for (const from of FIRMS) mailbox.receive({ from: from.replace('lot', 'Lot') })
  const { received } = mailbox.messages.at(-1)!
  mailbox.receive({ from: 'promo@outillage.example' })
  // Newest first, the 26 recent mails and then these old ones fill a page of 50. It ends beyond
  // the window, so no second page is due, even where the filter is ignored; the number of requests
  // is the same in both cases.
  for (let count = 0; count < 100; count++) mailbox.receive({ from: FIRMS[0], received: day(61) })
  await link(null, true)
  expect(await fetch(FIRMS)).toBe(25)
  expect(stored().lastReceived).toBe(received)
  // Nobody reads years of mail because a filter was ignored.
  expect(mailbox.asked.filter((url) => url.includes('/inbox/messages'))).toHaveLength(3)
})

test('whoever could not be asked for, or was not for a while, is asked for all the sixty days', async () => {
  mailbox.receive()
  await link(null, true)
  await fetch([LEA])
  const before = stored()
  for (const from of [LEA, ...FIRMS]) mailbox.receive({ from, received: day(30) })
  // Only the request that names the last firm fails. `readInbox` lists everything before it writes
  // anything, so the mail of the other firms isn't written either and the stored link gains
  // nothing but the failure.
  mailbox.trouble = (url) => (url.search.includes('lot24') ? { status: 503 } : undefined)
  await expect(fetch([LEA, ...FIRMS])).rejects.toThrow('m365_503')
  expect(stored()).toEqual({ ...before, failure: 'm365_503' })
  mailbox.trouble = null
  // LEA is left out on purpose: the stored senders are now the firms alone. In the next fetch she
  // counts as new again, and her mail of thirty days ago comes, which the fourteen days allowed
  // for late mail would have missed.
  expect(await fetch(FIRMS)).toBe(25)
  expect(await fetch([LEA, ...FIRMS])).toBe(1)
})

test('a mail that reaches the inbox late still comes, and one that the user dealt with does not come again', async () => {
  // The late limit is fourteen days before the newest mail received. Moved to the inbox, the one
  // of thirteen days ago falls within it and the one of twenty does not.
  const [junk, ancient] = [13, 20].map((ago) => mailbox.receive({ folder: 'junk', received: day(ago) }))
  const [filed, deleted, renamed] = [2, 1, 0].map((ago) => mailbox.receive({ received: day(ago) }))
  await link(null, true)
  expect(await fetch()).toBe(3)
  const [first, second] = shelf()
  renameSync(join(site.dir, 'Emails', first!), join(site.dir, first!))
  rmSync(join(site.dir, 'Emails', second!), { recursive: true })
  // A changed subject would give a new folder name, but the mark is made from the day and the id
  // alone, so these three stay known.
  for (const message of [filed, deleted, renamed]) message!.subject += ' (à classer)'
  for (const message of [junk, ancient]) mailbox.move(message!, INBOX)
  expect(await fetch()).toBe(1)
  await link(null, true)
  // Twenty days late, it comes with the new link.
  expect(await fetch()).toBe(1)
  expect(shelf()).toHaveLength(3)
})

test('where nothing is remembered yet, the folders of earlier messages tell, wherever they lie', async () => {
  mailbox.receive({ folder: PARC })
  mailbox.receive({ folder: PARC })
  await link()
  await fetch()
  // Wipes the memory but leaves the folders. The new link below makes the mailbox name both
  // messages again, and only the marks in their folders' names, one of them outside Emails, can
  // show that they came before.
  main.base.delDocsOf(site.id, 'mail')
  mkdirSync(join(site.dir, 'Façades'))
  renameSync(join(site.dir, 'Emails', shelf()[0]!), join(site.dir, 'Façades', shelf()[0]!))
  await link()
  expect(await fetch()).toBe(0)
})

test.each([
  [410, 'SyncStateNotFound'],
  [410, 'resyncRequired'],
  [400, 'SyncStateInvalid'],
  [404, 'ErrorItemNotFound'],
])('a link that has died with %i %s is forgotten, and the same fetch begins anew, once', async (status, code) => {
  mailbox.receive({ folder: PARC })
  mailbox.receive({ folder: PARC })
  await link()
  await fetch()
  // What the user has dealt with doesn't come again.
  rmSync(join(site.dir, 'Emails', shelf()[0]!), { recursive: true })
  // The new name bears no mark and the other folder is gone, so the disk no longer tells of either
  // message. The round that starts over names all three, and the memory alone holds it to one.
  renameSync(join(site.dir, 'Emails', shelf()[0]!), join(site.dir, 'Classé'))
  mailbox.receive({ folder: PARC })
  mailbox.forgetLinks(status, code)
  expect(await fetch()).toBe(1)

  mailbox.forgetLinks(status, code)
  const before = mailbox.asked.length
  mailbox.trouble = () => ({ status, body: { error: { code } } })
  await expect(fetch()).rejects.toThrow()
  // Two requests: the stored link, then the first page of a new round. When that fails as well the
  // error is passed on; trying again would go on without end.
  expect(mailbox.asked).toHaveLength(before + 2)
})

test('a folder that was deleted, and an account without a mailbox, are called so, and end the fetch', async () => {
  await link(PARC, true)
  await fetch()
  const [parc] = mailbox.folders.splice(-1)
  await expect(fetch()).rejects.toThrow('m365_dossier_supprime')
  // The last request was for the folder, so the inbox, though linked too, was not read after the
  // refusal.
  expect(mailbox.asked.at(-1)).toContain(PARC)
  mailbox.state = 'none'
  await expect(fetch()).rejects.toThrow('m365_sans_boite')
  mailbox.state = 'fine'
  mailbox.folders.push(parc!)
  expect(await fetch()).toBe(0)
})

test('a message that fails is told once, blocks nobody, and comes whole when it can', async () => {
  // Only the timeouts are faked; the traffic with the mailbox still takes its real course.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const attachments = [{ name: 'devis.pdf', bytes: Buffer.from('devis') }]
  const [signed, heavy, slow, cut, deleted] = [{}, { attachments }, {}, {}, {}, {}].map((letter) =>
    mailbox.receive({ folder: PARC, ...letter }),
  )
  // Each message fails in its own way: one on all its requests, one on its attachments only, one
  // by the time limit, one halfway through its content. The deleted one answers 404 and is dropped
  // for good, so it is missing from `failed` below.
  mailbox.trouble = (url, response) => {
    if (about(url, slow!)) {
      vi.advanceTimersByTime(20_000)
      return never()
    }
    if (about(url, cut!)) response.writeHead(200).write('From: ', () => response.destroy())
    if (about(url, deleted!)) return { status: 404 }
    if (about(url, signed!) || url.pathname.endsWith('attachments')) return { status: 500 }
  }
  await link()
  await expect(fetch()).rejects.toThrow('m365_message_non_releve')
  expect(shelf()).toEqual([expect.stringContaining('Message 6')])
  expect(stored().failed?.map(({ id }) => id)).toEqual([signed!.id, heavy!.id, slow!.id, cut!.id])

  mailbox.trouble = (url) => (about(url, signed!) ? { status: 500 } : undefined)
  // The round of changes no longer names these messages; they are asked for from the link's
  // `failed` list. The first still fails, but it was already in that list, so the fetch now
  // succeeds instead of raising the same error again.
  expect(await fetch()).toBe(3)
  expect(readdirSync(join(site.dir, 'Emails', shelf()[0]!))).toEqual(['devis.pdf', 'message.eml'])
  expect(stored().failed).toMatchObject([{ subject: 'Message 1' }])
})

test('a message that the disk refuses blocks nobody either', async () => {
  const { id, subject, received } = mailbox.receive({ folder: PARC })
  mailbox.receive({ folder: PARC })
  const inItsPlace = join('Parc', 'Emails', messageFolderName({ id, subject, receivedDateTime: received }))
  // The hook serves only to act during the fetch: it puts a file where the message's folder should
  // go and returns nothing, so the mailbox answers as usual. That file is one of the two names
  // counted below.
  mailbox.trouble = () => void main.write(inItsPlace)
  await link()
  await expect(fetch()).rejects.toThrow('m365_message_non_releve')
  expect(shelf()).toHaveLength(2)
  expect(stored().failed).toMatchObject([{ id }])
  mailbox.trouble = null
  rmSync(join(site.dir, '..', inItsPlace))
  expect(await fetch()).toBe(1)
})

test('a large message may take longer than the time limit, as long as it keeps coming', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  mailbox.receive({ folder: PARC })
  mailbox.trouble = async (url, response) => {
    if (!url.pathname.endsWith('$value')) return
    for (let piece = 0; piece < 5; piece++) {
      await new Promise((written) => response.write('x', written))
      // The fetch runs in this process: it has taken the piece some turns later.
      for (let turns = 0; turns < 10; turns++) await turn()
      // Five waits of 19 seconds make 95, far over the limit that 20 seconds reach in the test
      // above. The fetch survives only because each piece starts the count anew.
      vi.advanceTimersByTime(19_000)
    }
    response.end()
  }
  await link()
  expect(await fetch()).toBe(1)
})

// `addMessage` sets a message aside only for a `GraphRefusal` or the time limit. These codes
// concern the whole session, so they pass through it and the third message isn't asked for.
test.each([
  [429, 'm365_trop_de_requetes'],
  [401, 'm365_session_expiree'],
  [403, 'm365_acces_refuse'],
  [302, 'm365_redirection_refusee'],
])('an answer %i ends the fetch at once with %s, and the next one brings the rest', async (status, code) => {
  const [, second] = [1, 2, 3].map(() => mailbox.receive({ folder: PARC }))
  mailbox.trouble = (url) => (about(url, second!) ? { status, headers: { location: '/v1.0/elsewhere' } } : undefined)
  await link()
  await expect(fetch()).rejects.toThrow(code)
  expect(mailbox.asked.at(-1)).toContain(second!.id)
  expect(stored().fetchedAt).toBeUndefined()
  mailbox.trouble = null
  // The link was not stored, so the round starts over. The first message was written and
  // remembered before the error, which leaves two.
  expect(await fetch()).toBe(2)
})

// With PARC the foreign link turns up in the changes of a folder, with null in the listing of the
// inbox; both ways of paging have to refuse it.
test.each([PARC, null])('a link to another host gets no request (folder %s)', async (folder) => {
  const other = await Mailbox.start()
  mailbox.trouble = () => ({ status: 200, body: { value: [], '@odata.nextLink': `${other.address}/me/messages` } })
  await link(folder, !folder)
  await expect(fetch()).rejects.toThrow('m365_lien_etranger')
  expect(other.asked).toEqual([])
  other.stop()
})

test('nothing is written while the site’s folder is away, nor from another account’s mailbox', async () => {
  mailbox.receive({ folder: PARC })
  await link()
  // The folder vanishes between the opening of the shelf and the writing of the message. Nothing
  // may create it again, or the mail would land in a new, empty site folder.
  mailbox.trouble = (url) => void (url.pathname.endsWith('$value') && renameSync(site.dir, `${site.dir} away`))
  await expect(fetch()).rejects.toThrow('dossier_absent')
  await expect(fetch()).rejects.toThrow('dossier_absent')
  expect(existsSync(site.dir)).toBe(false)
  main.sites.linkMail(site.id, { ...stored(), account: 'other@cabinet.example' })
  // The account is compared before the shelf is opened, so this code comes first although the
  // folder is still away.
  await expect(fetch()).rejects.toThrow('m365_autre_compte')
})

test.each([
  ['closing', () => shutdownWork.endWaits()],
  ['unlinking', () => mail.requests.linkMail(site.id, null)],
])('%s ends a fetch at once and stores nothing of it; what a crash left is cleared away', async (_, end) => {
  mkdirSync(join(site.dir, 'Emails', '.arrivee-x', 'half'), { recursive: true })
  mailbox.receive({ folder: PARC })
  mailbox.trouble = (url) => (url.pathname.endsWith('$value') ? never() : undefined)
  await link()
  // The second call joins the first: the two requests awaited below are one for the changes and
  // one for the message, and both callers get the same error.
  const fetches = Promise.allSettled([fetch(), fetch()])
  await expect.poll(() => mailbox.asked).toHaveLength(2)
  expect(() => main.sites.idle(site.id)).toThrow('site_busy')
  await end()
  // `shutdownWork` is shared by the tests and not made anew for each, so its state must not carry
  // over into the next one.
  shutdownWork.cancel()
  expect(await fetches).toMatchObject([1, 2].map(() => ({ reason: { message: 'm365_releve_interrompu' } })))
  expect(stored()?.fetchedAt).toBeUndefined()
  expect(shelf()).toEqual([])
})

test('the followed site is fetched at once and every ten minutes, until it stops', async () => {
  // Only the interval is faked. `told` waits by real turns of the event loop, during which the
  // requests to the mailbox can finish.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const told = async (count: number) => {
    while (main.told('onFetch').length < count) await turn()
    return main.told('onFetch').at(-1)
  }
  await link()
  mail.requests.trackMail(site.id, [])
  expect(await told(1)).toEqual({ siteId: site.id, newCount: 0 })
  mailbox.receive({ folder: PARC })
  await vi.advanceTimersByTimeAsync(599_999)
  expect(() => main.sites.idle(site.id)).not.toThrow()
  expect(mailbox.asked).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(() => main.sites.idle(site.id)).toThrow('site_busy')
  expect(await told(2)).toMatchObject({ newCount: 1 })
  mailbox.trouble = () => ({ status: 503 })
  vi.advanceTimersByTime(600_000)
  // There is no `before`, since no failure was stored yet. The next one carries this code as
  // `before`, which tells a listener that the site was already failing and with what.
  expect(await told(3)).toEqual({ siteId: site.id, newCount: 0, error: 'm365_503' })
  mailbox.trouble = () => ({ status: 401 })
  vi.advanceTimersByTime(600_000)
  expect(await told(4)).toMatchObject({ error: 'm365_session_expiree', before: 'm365_503' })
  // A failure is added to the stored link without touching the rest, so `fetchedAt` still tells of
  // the last success. The next success stores the link without `failure`.
  expect(stored()).toMatchObject({ failure: 'm365_session_expiree', fetchedAt: expect.any(String) })
  mailbox.trouble = null
  vi.advanceTimersByTime(600_000)
  await told(5)
  expect(stored().failure).toBeUndefined()
  mail.stopMailTracking('another')
  expect(vi.getTimerCount()).toBe(1)
  mail.stopMailTracking(site.id)
  expect(vi.getTimerCount()).toBe(0)
})

// Naming the site again starts no second fetch, and the first round tells of the message. When the
// user asks, the count goes into the answer and the event is left out, or the window would journal
// the message twice.
test.each([
  ['the site is named again', () => void mail.requests.trackMail(site.id, []), [1], undefined],
  ['the user asks', () => fetch(), [], 1],
])('when %s during a round, its messages are counted once', async (_, join, told, answered) => {
  const held = Promise.withResolvers<void>()
  mailbox.receive({ folder: PARC })
  // Holds back the answer until the second caller has joined; otherwise the round could be over
  // before and the case would not arise.
  mailbox.trouble = () => held.promise
  await link()
  mail.requests.trackMail(site.id, [])
  await expect.poll(() => mailbox.asked).toHaveLength(1)
  const answer = join()
  held.resolve()
  await expect.poll(() => stored().fetchedAt).toBeDefined()
  expect(await answer).toBe(answered)
  expect(main.told('onFetch').map(({ newCount }) => newCount)).toEqual(told)
})

test('a mail leaves once, to the addresses given, and not at all with a file that cannot go along', async () => {
  const send = (...attachments: string[]) =>
    mail.requests.sendMail({ to: 'a@x.fr, , b@x.fr', subject: 'CR n°4', body: 'Ci-joint.', attachments })
  const limit = 'x'.repeat(3 * 1024 * 1024)
  const [full, over] = [main.write('Parc/CR.pdf', limit), main.write('Parc/Lourd.pdf', `${limit}x`)]
  await expect(send(over)).rejects.toThrow('piece_jointe_trop_lourde')
  await expect(send(main.write('Privé/paie.pdf'))).rejects.toThrow('chemin_non_autorise')
  expect(mailbox.asked).toEqual([])
  // Each of the two fits exactly, so the limit of 3 MiB holds for the attachments together, not
  // for each file.
  await expect(send(full, full)).rejects.toThrow('piece_jointe_trop_lourde')
  await send()
  await send(full)
  expect(mailbox.sent[0]).toEqual({ to: ['a@x.fr', 'b@x.fr'], subject: 'CR n°4', body: 'Ci-joint.' })
  expect(mailbox.sent[1]?.attachments?.map(({ name, bytes }) => [name, bytes.length])).toEqual([
    ['CR.pdf', limit.length],
  ])
})

const drop = (_: URL, response: ServerResponse) => void response.destroy()
const noHttp = (_: URL, { socket }: ServerResponse) => void socket?.end('<html>Portail</html>')
// A refusal with 4xx, or a mailbox that can't be reached, means that nothing was sent, and the
// plain code says so. After a 5xx, a cut line or a 200, where Graph confirms a sent mail with 202,
// it may have gone out. Those get the prefix `envoi_incertain`, and no second try is made, as it
// could deliver the mail twice.
test.each([
  ['refuses it', () => ({ status: 400 }), 'm365_400'],
  ['has had enough', () => ({ status: 429 }), 'm365_trop_de_requetes'],
  ['is full', () => void (mailbox.state = 'full'), 'm365_boite_pleine'],
  ['was never set up', () => void (mailbox.state = 'none'), 'm365_sans_boite'],
  ['fails', () => ({ status: 503 }), 'envoi_incertain:m365_503'],
  ['is spoken for by a proxy', () => ({ status: 200, body: Buffer.from('<html>') }), 'envoi_incertain'],
  ['cuts the line', drop, 'envoi_incertain:m365_coupe'],
  ['answers in no known tongue', noHttp, 'envoi_incertain:m365_coupe'],
  ['is away', () => {}, 'fetch failed'],
])('when the mailbox %s, the mail is tried once and said to be sent by nobody', async (which, trouble, failure) => {
  mailbox.trouble = trouble
  if (which === 'is away') mailbox.stop()
  await expect(mail.requests.sendMail({ to: LEA, subject: '', body: '' })).rejects.toThrow(failure)
  expect(mailbox.asked).toHaveLength(which === 'is away' ? 0 : 1)
})

test('a build without a registration signs nobody in, and a packaged one takes no developer’s token', async () => {
  // Both variables are set, but the second argument marks the build as packaged, so the token is
  // ignored and there is no account. Fetching and sending then stop before any request.
  mail = startMicrosoft(mailSetup({ QUILLBEAM_GRAPH: mailbox.address, QUILLBEAM_GRAPH_TOKEN: TOKEN }, true))
  await link()
  expect(await mail.requests.microsoftAccount()).toBeNull()
  await expect(mail.requests.connectMicrosoft()).rejects.toThrow('m365_non_enregistre')
  await expect(fetch()).rejects.toThrow('m365_non_connecte')
  await expect(mail.send({ to: LEA, subject: '', body: '' })).rejects.toThrow('m365_non_connecte')
})
