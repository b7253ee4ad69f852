/*
 * Checks what SavedLists returns before and after a save, on a fresh database. Everything up to
 * the last line runs without a pause, so the first reader is still open while the document
 * changes.
 */
import { expect, test } from 'vitest'
import { readDocument, writeDocument } from '../../bridge/recordMarks.ts'
import { largeSite } from '../../core/demo/largeSite.ts'
import { saveSlicedState } from './storeSiteDocument.ts'
import { SavedLists } from './readStoredRecords.ts'
import { freshBase } from './testing/freshBase.ts'

test('lists are read as they are saved at that moment, and a record that stayed is not read again', async () => {
  const base = freshBase()
  const site = largeSite({ pieces: 8, length: 100, actions: 4, journal: 0 })
  base.putDoc('state', 'gqu', 'gqu', site)
  const lists = new SavedLists(base.path)
  const before = lists.read('gqu', ['pieces', 'reports'])

  const stored = readDocument(base.getText('state', 'gqu')!) as { pieces: unknown[] }
  const changed = { ...site.pieces[0], text: 'Relu.' }
  // The text in an array brings a new record, while the second piece keeps its mark and so its
  // number.
  saveSlicedState(base, 'gqu', writeDocument({ ...stored, pieces: [[JSON.stringify(changed)], stored.pieces[1]] }))
  // The texts of the first reading are fetched only by this comparison, after the save, and must
  // still be the old ones.
  expect(before).toEqual({ pieces: site.pieces, reports: site.reports })
  const { pieces } = lists.read('gqu', ['pieces'])
  expect(pieces).toEqual([changed, site.pieces[1]])
  // The very same object: it comes from known, under its unchanged number.
  expect(pieces[1]).toBe(before.pieces[1])
  expect(() => lists.read('other', ['pieces'])).toThrow('site_unknown')
  // The readers let go of the file in their next turn.
  await new Promise((resolve) => setImmediate(resolve))
})
