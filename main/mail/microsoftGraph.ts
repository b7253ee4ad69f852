import { type FailureCode, failureOf, refuse } from '../../core/failureCodes.ts'
import { exchange } from '../app/network.ts'

const GRAPH = 'https://graph.microsoft.com/v1.0'
const GRAPH_TIMEOUT_MS = 20_000

interface GraphOptions {
  method?: 'GET' | 'POST'
  body?: object
  /** A preference beside the one that every request carries. */
  prefer?: string
  /** Ends the request with the signal's reason. */
  signal?: AbortSignal
  timeoutMs?: number
  /** For what may be large and slow: the time limit counts from the last bytes received. */
  patient?: boolean
  /** Hears that the whole request has left. */
  onLeft?: () => void
}

/** One page of a list, or of a round of changes. */
export interface GraphPage<Entry> {
  value?: Entry[]
  '@odata.nextLink'?: string
  '@odata.deltaLink'?: string
}

/** Graph answered, and it was no success; or it began to, and the line was cut. */
export class GraphRefusal extends Error {
  readonly status: number

  constructor(code: string, status: number) {
    super(code)
    this.status = status
  }
}

/** The one road of every request to Microsoft 365. */
export class Graph {
  readonly address: string
  private readonly accessToken: () => Promise<string>

  constructor(accessToken: () => Promise<string>, address = GRAPH) {
    this.accessToken = accessToken
    this.address = address
  }

  async json<Answer>(path: string, options?: GraphOptions): Promise<Answer> {
    const bytes = await this.bytes(path, options)
    try {
      return JSON.parse(bytes.toString()) as Answer
    } catch {
      // The parser's own message would quote the mail.
      throw new GraphRefusal('m365_reponse_illisible', 200)
    }
  }

  /** Every entry of a list, however many pages it has; of a sorted one, to the page that ends with an unwanted entry. */
  async all<Entry>(path: string, options?: GraphOptions, isWanted = (_: Entry): boolean => true): Promise<Entry[]> {
    const entries: Entry[] = []
    const seen = new Set<string>()
    for (let next: string | undefined = path; next && !seen.has(next);) {
      seen.add(next)
      const page: GraphPage<Entry> = await this.json(next, options)
      entries.push(...(page.value ?? []))
      const last = entries.at(-1)
      next = last === undefined || isWanted(last) ? page['@odata.nextLink'] : undefined
    }
    return entries
  }

  /** `path` follows Graph's address, or is a link that Graph gave. */
  async bytes(path: string, options: GraphOptions = {}): Promise<Buffer> {
    const { method, body, prefer, signal, timeoutMs = GRAPH_TIMEOUT_MS, patient, onLeft } = options
    const address = path.startsWith('http') ? path : this.address + path
    if (!this.isGraphOrigin(address)) refuse('m365_lien_etranger')
    const token = await unlessAborted(this.accessToken(), signal)
    const late = new AbortController()
    const timer = setTimeout(() => late.abort(failureOf('m365_delai')), timeoutMs)
    const ended = signal ? AbortSignal.any([signal, late.signal]) : late.signal
    try {
      const answer = await exchange(address, {
        method,
        headers: {
          authorization: `Bearer ${token}`,
          // Without it a message gets another id when it is filed elsewhere, and would come twice.
          prefer: ['IdType="ImmutableId"', prefer].filter(Boolean).join(', '),
          ...(body && { 'content-type': 'application/json' }),
        },
        body: body && JSON.stringify(body),
        signal: ended,
        onLeft,
      })
      const bytes = await answer.bytes(patient ? () => timer.refresh() : undefined).catch((error: Error) => {
        throw ended.aborted ? error : new GraphRefusal('m365_coupe', answer.status)
      })
      if (answer.status < 200 || answer.status > 299) throw refusal(answer.status, bytes)
      return bytes
    } finally {
      clearTimeout(timer)
    }
  }

  isGraphOrigin(address: string): boolean {
    return URL.parse(address)?.origin === new URL(this.address).origin
  }
}

/** What ends a fetch, whatever was asked for: by Graph's own word for it, or by the status. */
const CODES = new Map<string | undefined, FailureCode>([
  ['ErrorQuotaExceeded', 'm365_boite_pleine'],
  ['MailboxNotEnabledForRESTAPI', 'm365_sans_boite'],
  ['401', 'm365_session_expiree'],
  ['403', 'm365_acces_refuse'],
  ['429', 'm365_trop_de_requetes'],
])

function refusal(status: number, body: Buffer): Error {
  if (status >= 300 && status < 400) return failureOf('m365_redirection_refusee')
  const code = CODES.get(/"code"\s*:\s*"(\w+)"/.exec(body.toString())?.[1]) ?? CODES.get(String(status))
  return code ? failureOf(code) : new GraphRefusal(`m365_${status}`, status)
}

/** A renewal of the token cannot be called off, but nobody has to wait for it. */
async function unlessAborted<Result>(work: Promise<Result>, signal?: AbortSignal): Promise<Result> {
  if (!signal) return work
  const aborted = Promise.withResolvers<never>()
  const abort = (): void => aborted.reject(signal.reason)
  if (signal.aborted) abort()
  signal.addEventListener('abort', abort)
  return Promise.race([aborted.promise, work]).finally(() => signal.removeEventListener('abort', abort))
}
