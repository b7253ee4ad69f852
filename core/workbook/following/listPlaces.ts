import { saysWords } from '../../search/withoutAccents.ts'
import type { KnownList, ListLine } from '../../siteState.ts'
import { areApart, listDefectsOfTwo, ownNameOf } from './comparedNames.ts'

/** What a list's name tells of the place of its actions, where a list with the same columns is about another one. */
export function placeByName({ id, files, headings, isIn, lines }: KnownList, lists: readonly KnownList[]): string {
  const here = files.at(-1)
  if (!here) return ''
  const others = lists.flatMap((list) => {
    const there = list.files.at(-1)
    if (!there || list.id === id || list.headings !== headings || list.copyOf) return []
    const areTwo = isIn && list.isIn && listDefectsOfTwo(here.path, there.path)
    return here.path === there.path || areTwo || areApart(here, there) ? there : []
  })
  const other = others.find(({ path }) => path === here.path) ?? others[0]
  const name = other ? ownNameOf(here, other) : ''
  // A firm's own sheet tells no place.
  return lines.every(({ owner }) => saysWords(owner, name)) ? '' : name
}

/** Where the work of a line is, by the name of its list and its own words. */
export function placeOf({ place = '' }: Pick<KnownList, 'place'>, line: Pick<ListLine, 'place'>): string {
  return saysWords(line.place ?? '', place) ? (line.place ?? '') : [place, line.place].filter(Boolean).join(', ')
}
