import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { type AddressInfo, connect } from 'node:net'
import { extname, join, normalize, sep } from 'node:path'
import type { Duplex } from 'node:stream'

// An import would also load Node's whole HTTP client, for 30 ms of every start.
const { createServer, request } = process.getBuiltinModule('node:http')

// The window's pages have a stable address of their own, which only this server knows: it is the browser's proxy. So
// local storage survives a restart, and nothing that a page asks of any other host leaves the machine.

export const HOST = 'quillbeam.localhost'
export const ORIGIN = `http://${HOST}`
/** An empty sheet, for a page that waits to be told what to load. */
export const EMPTY_PAGE = `${ORIGIN}/.paper`
export const BRIDGE_PATH = '/.bridge'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.vtt': 'text/vtt; charset=utf-8',
  '.wasm': 'application/wasm',
}

/** What pages may load beside the window's own files. */
export interface Media {
  /** A path of our own address, which `folder` answers, or an address at the only outside host that a page may reach. */
  address: string
  folder: string
}

export interface WindowServer {
  port: number
  /**
   * Lets a browser that starts ask for its first page before it was given its pass. The answer waits for `release`: by
   * then the page has what must be there before its first script. Until `arrived`, whoever asks gets that bare page, so
   * that nobody can take it from the browser.
   */
  expectFirstPage(): { release(): void; arrived(): void }
  close(): void
}

/** Serves a folder, or hands on to a development server. `pass` is the cookie that only our own browser was given. */
export async function serveWindow(options: {
  source: string
  media?: Media
  pass: string
  onBridge: (request: IncomingMessage, socket: Duplex, head: Buffer) => void
}): Promise<WindowServer> {
  const { source, media, pass } = options
  const mediaAt = media && new URL(media.address, ORIGIN)
  const developmentServer = /^https?:/.test(source) ? new URL(source) : null
  const hasPass = (incoming: IncomingMessage) => (incoming.headers.cookie ?? '').split('; ').includes(`pass=${pass}`)

  let firstPage: Promise<void> | null = null

  const answer = async (incoming: IncomingMessage, response: ServerResponse): Promise<void> => {
    const address = incoming.url ?? ''
    const expected = address === `${ORIGIN}/` ? firstPage : null
    await expected
    if (!address.startsWith(`${ORIGIN}/`) || !(expected || hasPass(incoming))) {
      response.writeHead(403).end()
    } else if (address === EMPTY_PAGE) {
      response.setHeader('Content-Type', 'text/html; charset=utf-8')
      response.end('<!doctype html>')
    } else if (mediaAt && address.startsWith(mediaAt.href)) {
      await sendFile(media.folder, address.slice(mediaAt.href.length - 1), incoming, response)
    } else if (developmentServer) {
      handOn(developmentServer, incoming, response)
    } else {
      await sendFile(source, new URL(address).pathname, incoming, response)
    }
  }
  const server = createServer((...exchange) => void answer(...exchange))

  server.on('connect', (incoming, socket: Duplex, head) => {
    const [host = '', port] = (incoming.url ?? '').split(':')
    socket.on('error', () => socket.destroy())
    if (host === HOST) {
      // A socket that a page opens to its own address comes as a tunnel: its other end is this server.
      socket.write('HTTP/1.1 200 OK\r\n\r\n')
      if (head.length) socket.unshift(head)
      server.emit('connection', socket)
    } else if (host === mediaAt?.host && port === '443') {
      const outside = connect(443, host, () => {
        socket.write('HTTP/1.1 200 OK\r\n\r\n')
        outside.write(head)
        socket.pipe(outside).pipe(socket)
      })
      outside.on('error', () => socket.destroy())
      socket.on('close', () => outside.destroy())
    } else {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    }
  })

  server.on('upgrade', (incoming, socket: Duplex, head) => {
    socket.on('error', () => socket.destroy())
    if (incoming.headers.host !== HOST || incoming.headers.origin !== ORIGIN || !hasPass(incoming)) {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    } else if (incoming.url?.startsWith(BRIDGE_PATH)) {
      options.onBridge(incoming, socket, head)
    } else if (developmentServer) {
      handOnSocket(developmentServer, incoming, socket, head)
    } else {
      socket.end('HTTP/1.1 404 Not Found\r\n\r\n')
    }
  })

  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(0, '127.0.0.1', resolve))
  server.unref()
  return {
    port: (server.address() as AddressInfo).port,
    expectFirstPage() {
      const { promise, resolve } = Promise.withResolvers<void>()
      firstPage = promise
      const arrived = () => {
        if (firstPage === promise) firstPage = null
      }
      return { release: resolve, arrived }
    },
    close() {
      server.close()
      server.closeAllConnections()
    },
  }
}

async function sendFile(
  folder: string,
  pathname: string,
  incoming: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  try {
    const name = normalize(decodeURIComponent(pathname)).replace(/[\\/]$/, `${sep}index.html`)
    // `normalize` has resolved every "..": what begins at the root stays under the folder.
    if (!name.startsWith(sep) || name.includes('\0')) throw new Error('not a path')
    const bytes = await readFile(join(folder, name))
    response.setHeader('Content-Type', TYPES[extname(name).toLowerCase()] ?? 'application/octet-stream')
    response.setHeader('X-Content-Type-Options', 'nosniff')
    // A text that finds its way into the page as markup must not run there, with the bridge at hand.
    response.setHeader('Content-Security-Policy', "script-src 'self'; object-src 'none'; base-uri 'none'")
    // The build names its assets after their content, so the browser may keep them, compiled, for the next start.
    response.setHeader('Cache-Control', pathname.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache')
    sendRange(bytes, incoming.headers.range, response)
  } catch {
    response.writeHead(404).end()
  }
}

/** A player jumps within a film only when it is given the part that it asks for. */
function sendRange(bytes: Buffer, range: string | undefined, response: ServerResponse): void {
  response.setHeader('Accept-Ranges', 'bytes')
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  if (!from && !to) return void response.end(bytes)
  const size = bytes.length
  // Without a beginning, the number counts from the end.
  const first = from ? Number(from) : Math.max(0, size - Number(to))
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1
  if (first > last) return void response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.writeHead(206, { 'Content-Range': `bytes ${first}-${last}/${size}`, 'Content-Length': last - first + 1 })
  response.end(bytes.subarray(first, last + 1))
}

function handOn(target: URL, incoming: IncomingMessage, response: ServerResponse): void {
  const address = target.origin + (incoming.url ?? '').slice(ORIGIN.length)
  const headers = { ...incoming.headers, host: target.host, cookie: '' }
  const onward = request(address, { method: incoming.method, headers }, (answer) => {
    response.writeHead(answer.statusCode ?? 502, answer.headers)
    answer.pipe(response)
  })
  onward.on('error', () => response.writeHead(502).end())
  incoming.pipe(onward)
}

function handOnSocket(target: URL, incoming: IncomingMessage, socket: Duplex, head: Buffer): void {
  const onward = connect(Number(target.port || 80), target.hostname, () => {
    const headers = { ...incoming.headers, host: target.host, origin: target.origin, cookie: '' }
    const lines = Object.entries(headers).map(([name, value]) => `${name}: ${String(value)}`)
    onward.write(`GET ${incoming.url} HTTP/1.1\r\n${lines.join('\r\n')}\r\n\r\n`)
    onward.write(head)
    socket.pipe(onward).pipe(socket)
  })
  onward.on('error', () => socket.destroy())
  socket.on('close', () => onward.destroy())
}
