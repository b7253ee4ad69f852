/*
 * Runs the bridge's text once against a mocked road, then checks what it left on the global
 * object. Both tests share that page and road, and `takeSliceCalls` works a single time, so just
 * one test can take it.
 */
import { afterAll, expect, test, vi } from 'vitest'
import type { QuillbeamBridge } from './operations.ts'
import { bridgeScript, type PageGlobals, type PageRoad } from './pageBridge.ts'

// The page finds the object that a text builds: so the text is run here as the page runs it.

const road = {
  platform: 'linux',
  request: vi.fn((channel: string, ...args: unknown[]) => Promise.resolve([channel, ...args])),
  send: vi.fn(),
  listen: vi.fn(() => () => {}),
  filePath: () => '/chantiers/plan.pdf',
} satisfies PageRoad
const page = globalThis as unknown as PageGlobals & { quillbeam: QuillbeamBridge }
// oxlint-disable-next-line no-eval
;(0, eval)(bridgeScript)(road)
afterAll(() => vi.restoreAllMocks())

test('each operation of the list asks under its name, its arguments unchanged', async () => {
  // The mocked `request` answers its channel and arguments as one array, which shows what was
  // passed on.
  expect(await page.quillbeam.archiveSite('gqu', true)).toEqual(['archiveSite', 'gqu', true])
  expect(page.quillbeam.shutdownReady(3, true)).toBe(undefined)
  expect(road.send).toHaveBeenCalledWith('shutdownReady', { id: 3, ok: true })
  const listener = vi.fn()
  page.quillbeam.onBeat(listener)
  expect(road.listen).toHaveBeenCalledWith('onBeat', listener)
})

test('the road of documents is handed out once, and is not on the public object', async () => {
  const calls = page.takeSliceCalls?.()
  expect(await calls?.openDocument('gqu')).toEqual(['openDocument', 'gqu'])
  // The first call deleted the property, which is possible because it was defined as configurable.
  expect(page.takeSliceCalls).toBe(undefined)
  expect(Object.keys(page.quillbeam)).not.toContain('openDocument')
})
