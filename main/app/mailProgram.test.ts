import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Page, Shell } from '../../desktop/shell.ts'
import { setWindow } from './engine.ts'
import { openMail } from './mailProgram.ts'
import { setShell } from './runningShell.ts'

let opened: string[]
let scripts: string[]
const run = async (script: string) => void scripts.push(script)

beforeEach(() => {
  ;[opened, scripts] = [[], []]
  setShell({ desk: { openAddress: async (address: string) => void opened.push(address) } } as unknown as Shell)
  setWindow(() => ({ run }) as unknown as Page)
})
afterEach(() => setWindow(() => null))

const LETTER = 'L’action A-101 « Poser les garde-corps » est en retard.\n'
const firms = (count: number) => Array.from({ length: count }, (_, at) => `contact${at}@entreprise-du-batiment.example`)

test.each([
  // system   lines  firms  on the clipboard
  ['win32', 10, 3, []],
  ['win32', 60, 3, ['text']],
  ['win32', 1, 60, ['addresses', 'text']],
  ['linux', 60, 60, []],
  ['linux', 3000, 60, ['text']],
  ['darwin', 3000, 60, ['text']],
] as const)(
  'on %s a letter of %i lines to %i firms reaches the mail program: %j by the clipboard',
  async (...given) => {
    const [platform, lines, count, pasted] = given
    const mail = { to: firms(count).join(','), subject: 'Relance', body: LETTER.repeat(lines) }
    await openMail(mail, platform)
    const [address] = opened.map((one) => new URL(one))
    expect(address!.href.length).toBeLessThan(platform === 'win32' ? 2083 : 131_072)
    expect(address!.searchParams.get('subject')).toBe('Relance')
    const readers = firms(count).join(platform === 'win32' ? '; ' : ', ')
    expect(decodeURIComponent(address!.pathname) === readers).toBe(!pasted.includes('addresses' as never))

    const body = address!.searchParams.get('body')
    if (pasted.length === 0) return expect([body, scripts]).toEqual([mail.body, []])
    expect(body).toContain(platform === 'darwin' ? '⌘V' : 'Ctrl+V')
    const copied = JSON.parse(/writeText\((.*)\)/s.exec(scripts[0]!)![1]!) as string
    expect(copied).toBe(pasted.length === 1 ? mail.body : `${readers}\n\n${mail.body}`)
  },
)

test('where the text cannot be copied, no mail opens without it', async () => {
  setWindow(() => ({ run: () => Promise.reject(new Error('Document is not focused')) }) as unknown as Page)
  const letter = { to: 'a@roux.example', subject: 'Relance', body: LETTER.repeat(60) }
  await expect(openMail(letter, 'win32')).rejects.toThrow('message_trop_long')
  expect(opened).toEqual([])
})
