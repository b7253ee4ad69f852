/*
 * Runs a real server over a temporary folder and asks it for pages, parts of a film and the
 * bridge. `get` speaks as a browser does to its proxy, `knock` opens a tunnel and asks for a
 * WebSocket in it; both reduce the answer to a short text. The tests share the server, so the one
 * that expects a first page must end with `arrived`, or the bare address would stay open without
 * the cookie.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { request } from 'node:http'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Door } from './admitPages.ts'
import { Switchboard } from './pageMessages.ts'
import { serveWindow, type WindowServer } from './serveWindow.ts'

const home = mkdtempSync(join(tmpdir(), 'quillbeam-server-'))
const door = new Door(new Switchboard(), () => {})
let server: WindowServer

beforeAll(async () => {
  mkdirSync(join(home, 'window'))
  writeFileSync(join(home, 'window', 'index.html'), 'the desk')
  // Lies beside both served folders, so a path that climbs out of either would find it.
  writeFileSync(join(home, 'secret.txt'), 'private')
  mkdirSync(join(home, 'films'))
  writeFileSync(join(home, 'films', 'a.mp4'), '0123456789')
  server = await serveWindow({
    source: join(home, 'window'),
    media: { address: '/tutorial/', folder: join(home, 'films') },
    pass: 'ours',
    onBridge: (...asked) => void door.knock(...asked),
  })
})

afterAll(() => {
  server.close()
  rmSync(home, { recursive: true })
})

const get = (path: string, headers: Record<string, string>) =>
  new Promise<string>((resolve, reject) => {
    const asked = request({ port: server.port, host: '127.0.0.1', path, headers }, (answer) => {
      let text = `${answer.statusCode} `
      answer.on('data', (chunk) => (text += chunk)).on('end', () => resolve(text))
    })
    asked.on('error', reject).end()
  })

const desk = 'http://quillbeam.localhost'
const pass = 'a=1; pass=ours'

// A climbing path is resolved before the folder is put in front: `/..%2fsecret.txt` becomes
// `/secret.txt`, which the window's folder does not have, hence 404 and not 403.
test.each([
  // address                          cookie         answer
  [`${desk}/`, pass, '200 the desk'],
  [`${desk}/nothing.js`, pass, '404 '],
  [`${desk}/..%2fsecret.txt`, pass, '404 '],
  [`${desk}/%2e%2e/secret.txt`, pass, '404 '],
  [`${desk}/tutorial/a.mp4`, pass, '200 0123456789'],
  [`${desk}/tutorial/../secret.txt`, pass, '404 '],
  [`${desk}/tutorial/a.mp4`, 'pass=guess', '403 '],
  [`${desk}/`, 'pass=guess', '403 '],
  [`${desk}.example.org/`, pass, '403 '],
  ['http://example.org/', pass, '403 '],
  ['/', pass, '403 '],
])('%s with the cookie "%s" gives "%s"', async (address, cookie, answer) => {
  expect(await get(address, { cookie })).toBe(answer)
})

// The film has ten bytes. `7-99` is cut to the last one, 9; `-2` begins at 10 - 2 = 8; `10-`
// begins behind the end; two ranges at once do not match the server's pattern, so the whole film
// comes.
test.each([
  ['bytes=0-', '206 0123456789'],
  ['bytes=2-4', '206 234'],
  ['bytes=7-99', '206 789'],
  ['bytes=-2', '206 89'],
  ['bytes=10-', '416 '],
  ['bytes=0-1,4-5', '200 0123456789'],
])('"%s" of a film gives "%s"', async (range, answer) => {
  expect(await get(`${desk}/tutorial/a.mp4`, { cookie: pass, range })).toBe(answer)
})

test('the first page alone may be had without the cookie, when we say so and until it has arrived', async () => {
  const firstPage = server.expectFirstPage()
  const answers = [get(`${desk}/`, {}), get(`${desk}/`, {}), get(`${desk}/`, { cookie: pass })]
  expect(await get(`${desk}/index.html`, {})).toBe('403 ')
  // An answer that had come would win the race, as it stands before the resolved promise. The
  // refused request above has made its round trip meanwhile.
  expect(await Promise.race([...answers, Promise.resolve('none yet')])).toBe('none yet')
  firstPage.release()
  expect(await Promise.all(answers)).toEqual(Array(3).fill('200 the desk'))
  firstPage.arrived()
  expect(await get(`${desk}/`, {})).toBe('403 ')
})

/** Knocks at the bridge as a browser does, through a tunnel to the desk's own address. */
const knock = (headers: string[], host = 'quillbeam.localhost:80') =>
  new Promise<string>((resolve) => {
    const socket = connect(server.port, '127.0.0.1')
    let answer = ''
    socket.write(`CONNECT ${host} HTTP/1.1\r\nHost: ${host}\r\n\r\n`)
    socket.once('data', () => {
      const upgrade = ['Upgrade: websocket', 'Connection: Upgrade', 'Sec-WebSocket-Version: 13']
      const key = 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ=='
      socket.write([`GET /.bridge?word HTTP/1.1`, ...headers, ...upgrade, key, '', ''].join('\r\n'))
    })
    // The last answer ends in two line ends, so the split leaves two empty texts behind its status
    // line, which is third from the end.
    socket.on('data', (chunk) => (answer += chunk)).on('close', () => resolve(answer.split('\r\n').at(-3) ?? ''))
  })

// The first two fail at the server's own check of origin and cookie; the third passes it and is
// refused by the door.
test.each([
  ['another web page', ['Host: quillbeam.localhost', 'Origin: https://example.org', `Cookie: ${pass}`]],
  ['a program without the cookie', ['Host: quillbeam.localhost', `Origin: ${desk}`]],
  ['a program whose word no frame of ours told', ['Host: quillbeam.localhost', `Origin: ${desk}`, `Cookie: ${pass}`]],
])('the bridge turns away %s', async (_who, headers) => {
  expect(await knock(headers)).toBe('HTTP/1.1 403 Forbidden')
})

test('no tunnel leads to another host', async () => {
  expect(await knock([], 'example.org:443')).toBe('HTTP/1.1 403 Forbidden')
})
