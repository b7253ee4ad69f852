// Whether two lines say the same in other words. No measure of likeness can tell: "Fournir le plan de la couverture" is all
// but "Fournir le plan de la charpente". So one of them has to say all that the other one says.

import { comparable, normalize } from '../search/withoutAccents.ts'

/** Whether one says all that the other says, in so many telling words at least, and neither names a number alone. */
export function sayTheSame(one: string, other: string, atLeast = 2): boolean {
  const [said, again] = [contentOf(one), contentOf(other)]
  const [shorter, longer] = said.words.length > again.words.length ? [again, said] : [said, again]
  return (
    shorter.words.length >= atLeast &&
    said.numbers === again.numbers &&
    shorter.words.every((word) => longer.words.some((another) => isSameWord(word, another)))
  )
}

export interface Content {
  words: readonly string[]
  /** What is counted or numbered, and letters that stand alone: "A12", "R+2", "façade C". Moments are left out. */
  numbers: string
}

const MONTH = '(?:janv|jan|fevr?|feb|mars?|avr|apr|mai|may|juin|june?|juil|july?|aout|aug|sept?|oct|nov|dec)[a-z]*'
/** When something was said, is to be done or how far it is: "relance 2", "le 12/03", "S51", "80 %". */
const MOMENT = new RegExp(
  String.raw`(?<![a-z\d.,])(?:\d\d?/\d\d?(?:/\d\d(?:\d\d)?)?|\d\d?[.-]\d\d?[.-]\d\d(?:\d\d)?|\d+ ?%|\d\d? ?h(?:\d\d)?` +
    String.raw`|\d\d?(?:er|st|nd|rd|th)? ${MONTH}|(?:s|sem|semaine|wk|week|cr|relance|rappel)\.? ?(?:n ?[°º] ?)?\d\d?)(?![a-z\d])`,
  'g',
)
const ELIDED = /(?<![a-z])(?:[a-z]|qu)['’]|['’]s(?![a-z])|n[°º]/g
const APOSTROPHE = /['’]/g
const NUMBERED = /[a-z]*\d[a-z\d]*(?:[.,]\d+)*|(?<![a-z\d/+])[b-xz](?![a-z\d/+])/g
const SMALL_WORDS = new Set(
  (
    'le la les un une de du des en au aux et ou est sont par sur pour dans avec ce se il qui ' +
    'the an and or is are to of on in at by for with from into it'
  ).split(' '),
)

/** Each text is compared with many. */
const known = new Map<string, Content>()

export function contentOf(text: string): Content {
  const before = known.get(text)
  if (before) return before
  const plain = comparable(text).replace(MOMENT, ' ').replace(ELIDED, ' ').replace(APOSTROPHE, '')
  // "A" stands for a building, "à" and "a" for nothing.
  const isLoud = text === text.toUpperCase()
  const buildings = isLoud ? [] : (text.match(/(?<=[\p{L}.)] ?)(?<![\p{L}'’])A(?![\p{L}\d'’/+])/gu) ?? [])
  const numbers = [...(plain.match(NUMBERED) ?? []), ...buildings]
  const words = normalize(plain).split(/[ -]+/)
  const content = {
    words: [...new Set(words.filter((word) => /^[a-z]{2,}$/.test(word) && !SMALL_WORDS.has(word)))],
    numbers: [...new Set(numbers)].toSorted().join(' '),
  }
  if (known.size > 20_000) known.clear()
  known.set(text, content)
  return content
}

/** By their beginnings: "réserve" and "réservation", "sem" and "semaine". */
function isSameWord(one: string, other: string): boolean {
  const length = Math.min(4, Math.max(2, Math.min(one.length, other.length)))
  return one.slice(0, length) === other.slice(0, length)
}
