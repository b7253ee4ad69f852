/*
 * Keeps a mailbox in memory and serves it over HTTP. Tests fill it through receive, move and
 * markRead; serve records a request, lets trouble answer first, and otherwise hands it to answer,
 * which routes by path to the account, folders, changes, lists, message contents or sending. One
 * clock stamps each arrival, move and reading, and the links of a round of changes carry positions
 * on that clock, so a later request resumes from there. Links also carry the chain number, which
 * forgetLinks raises to make the earlier ones fail.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'

// A mailbox that answers as Microsoft Graph does, with the habits that catch a careless client: pages of ten, a `$top`
// that ends a round of changes, ids that change with the folder, bare entries, links that die under many names, filters
// that are refused when they are long, or ignored, mails whose words below a picture have become files.

export const TOKEN = 'token-of-the-tests'
export const OWNER = { name: 'Claire Vidal', email: 'claire@cabinet-vidal.example' }

/** The inbox answers to the name "inbox" too, but is listed by its id. */
export const INBOX = 'AAMk/inbox='

interface Letter {
  folder?: string
  from?: string
  subject?: string
  received?: string
  text?: string
  /** What a phone sends: words, or a page of them, and photos in the order in which they were put into the mail. */
  written?: (string | Buffer)[]
  /** The whole message, in place of one made of the above. */
  mime?: Buffer
  attachments?: Attachment[]
}

/**
 * With large, or with a type other than the default, the listing leaves the bytes out and a client
 * has to ask for them by the attachment's id.
 */
interface Attachment {
  name: string
  bytes: Buffer
  inline?: boolean
  large?: boolean
  type?: string
  contentType?: string
}

/**
 * Here changed is the clock's value at the last change, which decides whether a round of changes
 * still has to tell of the message.
 */
type Message = Required<Omit<Letter, 'text' | 'written'>> & { id: string; changed: number; onlyRead?: boolean }

interface SentMail {
  to: string[]
  subject: string
  body: string
  attachments?: { name: string; bytes: Buffer }[]
}

interface Answer {
  status: number
  body?: object | Buffer
  headers?: Record<string, string>
}

/** Answers a request in the mailbox's place, holds it for as long as it likes, or leaves it to the mailbox. */
type Trouble = (url: URL, response: ServerResponse) => Answer | void | Promise<Answer | void>

const refusal = (status: number, code: string): Answer => ({ status, body: { error: { code, message: code } } })

export class Mailbox {
  readonly messages: Message[] = []
  readonly sent: SentMail[] = []
  /** Path and query of every request, in order. */
  readonly asked: string[] = []
  readonly folders = [
    { id: INBOX, displayName: 'Boîte de réception', parent: '' },
    { id: 'AAMk/sites=', displayName: 'Chantiers', parent: '' },
    { id: 'AAMk/parc=', displayName: 'Résidence du Parc', parent: 'AAMk/sites=' },
  ]
  /**
   * Requests with any other bearer token get 401. A sign-in service can add the tokens it gives
   * out.
   */
  readonly tokens = new Set([TOKEN])
  /** Lists are answered as if nothing had been asked of their entries. */
  ignoresFilters = false
  /** Whether the account has a mailbox at all, and room in it. */
  state: 'fine' | 'full' | 'none' = 'fine'
  trouble: Trouble | null = null
  address: string
  /**
   * Letter n is dated n seconds after this moment two hours ago, so letters without a date of
   * their own arrive in the order in which they were added.
   */
  private readonly began = Date.now() - 2 * 3_600_000
  private clock = 0
  private chain = 0
  private deadLink = refusal(410, 'SyncStateNotFound')
  /**
   * Created for each mailbox, but it listens only after start. Without start, requests have to be
   * handed to serve directly.
   */
  private readonly server = createServer((request, response) => void this.serve(request, response))

  /** With an address, another server hands it its requests. */
  constructor(address = '') {
    this.address = address
  }

  static async start(): Promise<Mailbox> {
    const mailbox = new Mailbox()
    await new Promise<void>((resolve) => mailbox.server.listen(0, '127.0.0.1', resolve))
    // Port 0 lets the system choose, so the address is known only once the server listens. Its
    // version segment counts in answer, which skips it by position.
    mailbox.address = `http://127.0.0.1:${(mailbox.server.address() as AddressInfo).port}/v1.0`
    return mailbox
  }

  stop(): void {
    // A request that trouble is still holding would otherwise keep the server from closing.
    this.server.closeAllConnections()
    this.server.close()
  }

  receive(letter: Letter = {}): Message {
    const number = this.messages.length + 1
    const { folder = INBOX, from = 'lea@etanche.example', subject = `Message ${number}` } = letter
    // Milliseconds are cut off, as in 08:15:01.250Z to 08:15:01Z. Dates are compared as text later
    // on, which is right only while they share one format.
    const received = letter.received ?? new Date(this.began + number * 1000).toISOString().replace(/\.\d+/, '')
    const head = [`From: ${from}`, `Subject: ${subject}`, `Date: ${new Date(received).toUTCString()}`]
    const { text, cutOut } = letter.written ? cut(letter.written) : { text: letter.text ?? subject, cutOut: [] }
    const attachments = [...cutOut, ...(letter.attachments ?? [])]
    const body = ['Content-Type: text/plain; charset=utf-8', '', text, '']
    // Only the parts cut from written go into the source. Files given in attachments are found
    // through the attachment requests alone.
    const source = [...head, ...(letter.written ? mixed(body, cutOut) : body)].join('\r\n')
    const message = { folder, from, subject, received, attachments, mime: letter.mime ?? Buffer.from(source) }
    // The id holds a plus, a slash and an equals sign on purpose of the path: unless a client
    // encodes it, the slash splits it into two segments.
    this.messages.push({ ...message, id: `AAk+${number}/=`, changed: ++this.clock })
    // The stored object itself is returned, because move and markRead change it in place.
    return this.messages.at(-1)!
  }

  move(message: Message, folder: string): void {
    // The new stamp brings the message into the next changes of its new folder. The folder it left
    // tells nothing about it.
    Object.assign(message, { folder, changed: ++this.clock })
  }

  markRead(message: Message): void {
    Object.assign(message, { onlyRead: true, changed: ++this.clock })
  }

  /** No link that was given so far leads anywhere. The service has many names for that. */
  forgetLinks(status = 410, code = 'SyncStateNotFound'): void {
    this.chain++
    this.deadLink = refusal(status, code)
  }

  async serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '', this.address)
    // Recorded before anything can fail, and decoded, so that tests can compare readable paths and
    // queries.
    this.asked.push(decodeURIComponent(url.pathname + url.search))
    const sent = await buffer(request).catch(() => Buffer.alloc(0))
    // When trouble returns nothing, answer still runs, even if trouble has written the response
    // itself. A mail posted in such a request therefore still lands in sent, while the check below
    // keeps the headers from being written twice.
    const { status, body, headers } = (await this.trouble?.(url, response)) ?? this.answer(url, request, sent)
    if (!response.headersSent)
      response.writeHead(status, headers).end(Buffer.isBuffer(body) ? body : JSON.stringify(body))
  }

  private answer(url: URL, { headers, method }: IncomingMessage, sent: Buffer): Answer {
    if (!this.tokens.has(headers.authorization?.replace('Bearer ', '') ?? '')) {
      return refusal(401, 'InvalidAuthenticationToken')
    }
    const prefer = String(headers.prefer)
    // For /v1.0/me/messages/x the first three pieces are empty, "v1.0" and "me". The path is split
    // before it is decoded, so an encoded slash inside an id stays within its segment.
    const [, , , what, named, ...rest] = url.pathname.split('/').map(decodeURIComponent)
    const id = named === 'inbox' ? INBOX : named
    // Comes before the check of state: an account without a mailbox still tells its name and
    // address.
    if (!what) return { status: 200, body: { displayName: OWNER.name, mail: OWNER.email } }
    if (this.state === 'none') return refusal(404, 'MailboxNotEnabledForRESTAPI')
    if (what === 'sendMail' && this.state === 'full') return refusal(403, 'ErrorQuotaExceeded')
    if (what === 'sendMail' && method === 'POST') return this.take(sent, headers['content-type'])
    if (what === 'messages') return this.content(id, rest)
    if (what !== 'mailFolders') return refusal(400, 'BadRequest')
    const folder = this.folders.find((one) => one.id === id)
    if (id && !folder) return refusal(404, 'ErrorItemNotFound')
    if (folder && !rest[0]) return { status: 200, body: { id, displayName: folder.displayName } }
    // Without an id this lists the top folders, whose parent is the empty string.
    if (rest[0] !== 'messages') return { status: 200, body: { value: this.children(id ?? '') } }
    const inFolder = this.messages.filter((message) => message.folder === id)
    return rest[1] === 'delta' ? this.changes(url, inFolder, prefer) : this.list(url, inFolder, prefer)
  }

  private children(parent: string): object[] {
    return this.folders
      .filter((folder) => folder.parent === parent)
      .map(({ id, displayName }) => ({
        id,
        displayName,
        totalItemCount: this.messages.filter(({ folder }) => folder === id).length,
        childFolderCount: this.children(id).length,
      }))
  }

  /**
   * A token reads chain~known~after~from: known is the clock at the end of the previous round,
   * after the last change already told. With twelve new letters and no filter, the first page
   * tells ten and links to 0~0~10~; the second tells two and ends with 0~12~12~, from which the
   * next round starts.
   */
  private changes(url: URL, messages: Message[], prefer: string): Answer {
    const query = url.searchParams
    const token = query.get('$skiptoken') ?? query.get('$deltatoken')
    const since = /^receivedDateTime g[et] (\S+)$/.exec(query.get('$filter') ?? '')?.[1]
    // Only a start date may be filtered on. A request with a token skips this, since the date
    // travels inside the token.
    if (!token && query.has('$filter') && !since) return refusal(400, 'ErrorInvalidUrlQueryFilter')
    const [chain, known, after, from = ''] = token?.split('~') ?? [this.chain, 0, 0, since]
    if (Number(chain) !== this.chain) return this.deadLink
    const size = Number(query.get('$top') ?? /odata\.maxpagesize=(\d+)/.exec(prefer)?.[1] ?? 10)
    // Without a start date, from is the empty string, which every date passes.
    const left = messages.filter(({ changed, received }) => changed > Number(after) && received >= String(from))
    const page = left.sort((a, b) => a.changed - b.changed).slice(0, size)
    // A message that was marked as read comes as a bare entry, but only in a round that continues
    // an earlier one. In a first round known is 0 and it comes in full.
    const value = page.map((message) =>
      message.onlyRead && Number(known) > 0 ? { id: message.id, isRead: true } : entryOf(message, prefer),
    )
    const link = (name: string, ...state: unknown[]) =>
      `${url.origin}${url.pathname}?${name}=${[this.chain, ...state, from].join('~')}`
    // With $top the round ends after one page, and its link starts at the present clock: messages
    // that did not fit are not told later unless they change again.
    const end =
      left.length > size && !query.has('$top')
        ? { '@odata.nextLink': link('$skiptoken', known, page.at(-1)!.changed) }
        : { '@odata.deltaLink': link('$deltatoken', this.clock, this.clock) }
    return { status: 200, body: { value, ...end } }
  }

  private list(url: URL, messages: Message[], prefer: string): Answer {
    const query = url.searchParams
    const [, since, asked] = /^receivedDateTime ge (\S+) and \((.+)\)$/.exec(query.get('$filter') ?? '') ?? []
    if (!since || !asked) return refusal(400, 'InefficientFilter')
    // The apostrophes stay doubled here, so isAskedFor doubles those of the message's sender
    // before it compares. A condition of another form gives undefined and a refusal.
    const senders = asked.split(' or ').map((one) => /^from\/emailAddress\/address eq '((?:[^']|'')+)'$/.exec(one)?.[1])
    if (senders.includes(undefined)) return refusal(400, 'BadRequest')
    if (senders.length > 10) return refusal(400, 'InefficientFilter')
    const isAskedFor = ({ from, received }: Message): boolean =>
      received >= since && senders.includes(from.toLowerCase().replaceAll("'", "''"))
    const found = messages
      .filter((message) => this.ignoresFilters || isAskedFor(message))
      .sort((a, b) => b.received.localeCompare(a.received))
    const skip = Number(query.get('$skip'))
    const end = skip + Number(query.get('$top') ?? 10)
    // The copy keeps the filter, the page size and the selected fields, and replaces only $skip.
    // With twelve matches the first page links to $skip=10, and the second has no link.
    const next = new URL(url)
    next.searchParams.set('$skip', String(end))
    const tellsSender = query.get('$select')?.split(',').includes('from')
    const value = found.slice(skip, end).map((message) => ({
      ...entryOf(message, prefer),
      ...(tellsSender && { from: { emailAddress: { address: message.from } } }),
    }))
    return { status: 200, body: { value, ...(end < found.length && { '@odata.nextLink': next.href }) } }
  }

  private content(id: string | undefined, [what, index]: string[]): Answer {
    // A message answers to its lasting id, and to the one tied to its present folder. After a move
    // the id tied to the old folder gives 404.
    const message = this.messages.find((one) => one.id === id || one.id + one.folder === id)
    if (!message) return refusal(404, 'ErrorItemNotFound')
    if (what === '$value') return { status: 200, body: message.mime }
    // The index arrives as text, so "0" counts as given and finds the first attachment.
    if (index) return { status: 200, body: message.attachments[Number(index)]?.bytes }
    const value = message.attachments.map(({ name, bytes, inline = false, large, type, contentType }, at) => ({
      '@odata.type': `#microsoft.graph.${type ?? 'fileAttachment'}`,
      id: String(at),
      name,
      contentType: contentType ?? 'application/octet-stream',
      isInline: inline,
      ...(!large && !type && { contentBytes: bytes.toString('base64') }),
    }))
    return { status: 200, body: { value } }
  }

  private take(sent: Buffer, type: string | undefined): Answer {
    // A single file of 3 MiB is exactly 4 MiB in Base64, which leaves 4096 bytes for the rest of
    // the JSON. Two such files are refused.
    if (sent.length > 4 * 1024 * 1024 + 4096) return refusal(413, 'RequestEntityTooLarge')
    if (type !== 'application/json') return refusal(415, 'UnsupportedMediaType')
    const { message, saveToSentItems } = JSON.parse(sent.toString())
    const to: string[] = message.toRecipients.map((one: any) => one.emailAddress.address)
    if (to.length === 0 || !to.every((one) => /^\S+@\S+$/.test(one))) return refusal(400, 'ErrorInvalidRecipients')
    if (message.body.contentType !== 'Text' || saveToSentItems !== true) return refusal(400, 'BadRequest')
    const attachments = message.attachments?.map((one: any) => ({
      name: one.name,
      bytes: Buffer.from(one.contentBytes, 'base64'),
    }))
    // The attachments key is left out when the mail had none.
    this.sent.push({ to, subject: message.subject, body: message.body.content, ...(attachments && { attachments }) })
    return { status: 202 }
  }
}

/** The service keeps the first words as the mail's text. Those below a photo become files, as the photo is one. */
function cut([first = '', ...rest]: (string | Buffer)[]): { text: string; cutOut: Attachment[] } {
  let texts = 0
  // A mail that begins with a photo has no text of its own, and the photo becomes the first file.
  const below = typeof first === 'string' ? rest : [first, ...rest]
  const cutOut = below.map((part, at): Attachment => {
    if (typeof part !== 'string')
      return { name: `image${at}.jpeg`, bytes: part, inline: true, contentType: 'image/jpeg' }
    const isPage = part.startsWith('<')
    // Texts are numbered among themselves, photos by their place below the first words: "Bonjour",
    // a photo and "<p>Fin</p>" give image0.jpeg and ATT00001.htm.
    const name = `ATT${String(++texts).padStart(5, '0')}.${isPage ? 'htm' : 'txt'}`
    return { name, bytes: Buffer.from(part), contentType: isPage ? 'text/html' : 'text/plain' }
  })
  return { text: typeof first === 'string' ? first : '', cutOut }
}

function mixed(body: string[], files: Attachment[]): string[] {
  const parts = files.map(({ name, bytes, inline, contentType }) => [
    `Content-Type: ${contentType}; name="${name}"`,
    `Content-Disposition: ${inline ? 'inline' : 'attachment'}; filename="${name}"; size=${bytes.length}`,
    'Content-Transfer-Encoding: base64',
    '',
    bytes.toString('base64').replace(/.{76}/g, '$&\r\n'),
  ])
  // Each part, the body included, follows a boundary row; the row with two more dashes closes the
  // message.
  const rows = [body, ...parts].flatMap((part) => ['--_004_', ...part])
  return ['MIME-Version: 1.0', 'Content-Type: multipart/mixed; boundary="_004_"', '', ...rows, '--_004_--', '']
}

/**
 * Without the preference for immutable ids, the folder is part of the id, so a move changes it.
 * Inline photos do not count as attachments, but the words cut out below them do.
 */
function entryOf({ id, folder, subject, received, attachments }: Message, prefer: string): object {
  return {
    id: prefer.includes('IdType="ImmutableId"') ? id : id + folder,
    subject,
    receivedDateTime: received,
    hasAttachments: attachments.some(({ inline }) => !inline),
  }
}
