import { expect, test, vi } from 'vitest'
import type { Shell } from '../../desktop/shell.ts'
import { printReaders } from '../app/gateway.ts'
import { setShell } from '../app/runningShell.ts'
import { printPage } from './printHiddenPage.ts'

test('a browser that never answers is given up, and its page may read nothing any more', async () => {
  const page = { id: 77, on() {}, load: () => new Promise(() => {}), destroy: vi.fn() }
  setShell({ open: () => page } as unknown as Shell)
  const printing = printPage('parc', 'cr-1', 20)
  expect(printReaders.get(77)).toBe('parc')
  await expect(printing).rejects.toThrow('pdf_delai')
  expect([printReaders.has(77), page.destroy.mock.calls.length]).toEqual([false, 1])
})
