/*
 * Pins what is guessed from a dropped file's name and size when nothing has been read of its
 * contents.
 */
import { expect, test } from 'vitest'
import { guessKind, nominalFile } from './droppedInBrowser.ts'

test.each([
  ['CR-chantier_12.pdf', 'report'],
  ['crépi façade.pdf', 'plan'],
  ['IMG_2041.HEIC', 'photos'],
  ['RE: planning.msg', 'email'],
  ['calendrier-travaux.xlsx', 'schedule'],
  ['Marché_lot_03.pdf', 'contract'],
  ['Site visit March.txt', 'note'],
  ['Contract Roofing.pdf', 'contract'],
  ['procès verbal.pdf', 'pv'],
  ['BL-4471.pdf', 'doe'],
  ['Détail acrotère.dwg', 'plan'],
  ['lisez-moi', 'note'],
])('%s is taken for a piece of the kind %s', (name, kind) => {
  // Decomposed, the ç of "façade" is a c followed by a separate mark, which fa[cç]ade matches only
  // after guessKind has composed the name again.
  expect(guessKind(name.normalize('NFD'))).toBe(kind)
})

test('a browser tells the name and the size of a file, and the rest is guessed', () => {
  // 450,000 / 90,000 gives the 5 pages.
  expect(nominalFile('CR 12.PDF', 450_000)).toMatchObject({ ext: '.pdf', path: '', pages: 5, toRead: true })
})
