// Whether two lines say the same in other words. No measure of likeness can tell: "Fournir le plan de la couverture" is all
// but "Fournir le plan de la charpente". So one of them has to say all that the other one says.

import { comparable, normalize } from '../search/withoutAccents.ts'

/** Whether one says all that the other says, its numbers too, in so many telling words at least. */
export function sayTheSame(one: string, other: string, atLeast = 2): boolean {
  const [said, again] = [contentOf(one), contentOf(other)]
  return saysAll(said, again, atLeast) || saysAll(again, said, atLeast)
}

function saysAll(longer: Content, shorter: Content, atLeast: number): boolean {
  if (shorter.words.length < atLeast || !shorter.numbers.every((number) => longer.numbers.includes(number)))
    return false
  // Each word answers for one: "intervention" not for "interrupteur" too.
  const left = longer.words.filter((word) => !shorter.words.includes(word))
  const missing = shorter.words.filter((word) => !longer.words.includes(word))
  return missing.every((word) => {
    const at = left.findIndex((another) => isSameWord(word, another))
    return at >= 0 && left.splice(at, 1)
  })
}

interface Content {
  words: readonly string[]
  /** What is counted or numbered, and letters that stand alone: "A12", "R+2", "façade C". Moments are left out. */
  numbers: readonly string[]
}

const MONTH = '(?:janv|jan|fevr?|feb|mars?|avr|apr|mai|may|juin|june?|juil|july?|aout|aug|sept?|oct|nov|dec)[a-z]*'
const WHEN = [
  String.raw`\d\d?/\d\d?(?:/\d\d(?:\d\d)?)?|\d\d?[.-]\d\d?[.-]\d\d(?:\d\d)?|\d\d?(?:er|st|nd|rd|th)? ${MONTH}`,
  String.raw`(?:s|sem|semaine|wk|week|cr)\.? ?(?:n ?[°º] ?)?\d\d?|\d\d? ?h(?:\d\d)?|\d+ ?%`,
].join('|')
/** What has become of a request since. */
const PURSUED = '(?:relancee?|rel|rappel|rappelee?|chased|reminder|reminded|vue?|seen|prevue?|planned)'
/** When something was said, is to be done or how far it is: "relance 2", "vu le 12/03", "S51", "80 %". */
const MOMENT = new RegExp(
  String.raw`(?<![a-z\d.,])(?:(?:${PURSUED}\.? (?:le |on )?)?(?:${WHEN})|${PURSUED} (?:n ?[°º] ?)?\d\d?` +
    String.raw`|\d\d?(?:er|e|eme|st|nd|rd|th) ${PURSUED})(?![a-z\d])`,
  'g',
)
const ELIDED = /(?<![a-z])(?:[a-z]|qu)['’]|['’]s(?![a-z])|n[°º]/g
const APOSTROPHE = /['’]/g
const NUMBERED = /(?:[a-z]\+|(?<![a-z])[a-z]*)\d[a-z\d]*(?:[.,]\d+)*|(?<![a-z\d/+])[b-xz](?![a-z\d/+])/g
const SMALL_WORDS = new Set(
  (
    'le la les un une de du des en au aux et ou sont par sur pour dans avec ce se il qui faire ' +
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
  const words = normalize(plain)
    .replace(/\blogts?\b/g, 'logement')
    .replace(/\bappts?\b/g, 'appartement')
    .split(/[ -]+/)
  const content = {
    words: [...new Set(words.filter((word) => /^[a-z]{2,}$/.test(word) && !SMALL_WORDS.has(word)))],
    numbers: [...new Set(numbers)],
  }
  if (known.size > 20_000) known.clear()
  known.set(text, content)
  return content
}

/** By their beginnings, "sem" and "semaine", or with a letter that was forgotten. */
function isSameWord(one: string, other: string): boolean {
  const [short, long] = one.length > other.length ? [other, one] : [one, other]
  const length = Math.min(4, short.length)
  return short.slice(0, length) === long.slice(0, length) || (length === 4 && lacksOneLetter(short, long))
}

function lacksOneLetter(short: string, long: string): boolean {
  const at = Array.from(short).findIndex((letter, place) => letter !== long[place])
  return long.length === short.length + 1 && at >= 0 && short.slice(at) === long.slice(at + 1)
}
