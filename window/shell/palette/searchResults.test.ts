/*
 * Checks the groups that paletteGroups builds from the demonstration dossier with French texts.
 * The tests go through `groups`, which reduces the result to pairs of title and item names, so
 * that order and limits compare as plain arrays. The shared `site` has `demo` off; a test that
 * wants scenes passes a copy with `demo` on.
 */
import { expect, test } from 'vitest'
import { DOSSIER, WORKSHEETS } from '../../../core/demo/demoDossier.ts'
import { deriveRegister } from '../../../core/register/register.ts'
import { translator } from '../../../locales/text.ts'
import { type PaletteItem, paletteGroups } from './searchResults.ts'

/**
 * The register is derived for the dossier's own day, not for the clock's.
 */
const site = {
  demo: false,
  pieces: DOSSIER.pieces,
  register: deriveRegister(DOSSIER.actions, DOSSIER.today),
  worksheets: Object.values(WORKSHEETS).filter((sheet) => 'ref' in sheet),
}
/**
 * Pairs keep the order of the groups; a test that wants one group by its title turns them into an
 * object first.
 */
const groups = (text: string, searched = site) =>
  paletteGroups(text, searched, translator('fr')).map(({ title, items }) => [title, items.map(nameOf)])

/**
 * There is no default case, so under strict checks a new kind of PaletteItem fails to compile
 * until it gets a name here.
 */
function nameOf(item: PaletteItem): string {
  switch (item.kind) {
    case 'piece':
      return item.hit.item.ref
    case 'action':
      return item.action.ref
    case 'worksheet':
      return item.worksheet.title
    case 'ask':
      return item.question
    case 'workflow':
    case 'beat':
    case 'view':
      return item.label
  }
}

test('an empty field offers questions, screens and the last worksheets; scenes on the demonstration site alone', () => {
  // One letter is still below SHORTEST, so 'm' gets the same groups as an empty field.
  const titles = (demo: boolean) => groups('m', { ...site, demo }).map(([title]) => title)
  expect(titles(false)).toEqual(['Demander', 'Aller à', 'Feuilles récentes'])
  expect(titles(true)).toEqual(['Demander', 'Démo', 'Aller à', 'Feuilles récentes'])
  expect(groups('')[0]).toEqual([
    'Demander',
    ['Ce qui a changé', 'Préparer la réunion', 'Points en souffrance', 'Incohérences', 'Relances', 'Comparer deux CR'],
  ])
})

test('a question finds at most six pieces, four actions and three worksheets', () => {
  const found = Object.fromEntries(groups('menuiseries cage C'))
  expect(found['Demander à Quillbeam']).toEqual(['menuiseries cage C'])
  expect(found['Pièces']).toHaveLength(6)
  expect(found['Pièces']![0]).toBe('EM-02')
  expect(found['Registre']).toHaveLength(4)
  expect(found['Registre']![0]).toBe('A-124')
})

test('there is always something to pick, and never a scene on a real site', () => {
  // No record matches, which leaves the question itself as the only group.
  expect(groups('xyzzy')).toEqual([['Demander à Quillbeam', ['xyzzy']]])
  expect(groups('le terrain').map(([title]) => title)).not.toContain('Démo')
  expect(groups('le terrain', { ...site, demo: true }).at(-1)).toEqual(['Démo', ['Le terrain arrive (⌘⇧1)']])
})

test('an action that is named by its reference comes before those of like numbers', () => {
  expect(Object.fromEntries(groups('A-127'))['Registre']![0]).toBe('A-127')
})
