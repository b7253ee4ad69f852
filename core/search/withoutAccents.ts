// Texts in the form in which they are searched: lower-case letters without accents, digits, hyphens and single spaces.

const SPACE = 32
const DROPPED = 0
/** Two letters in one. */
const [OE, AE] = [1, 2]
const [A, E, O] = [97, 101, 111]
const UNKNOWN = 255

export function normalize(text: string): string {
  return textOf(foldedLetters(text))
}

/** A name or a short entry as it is compared: without accents, capitals and the blanks around it. */
export function comparable(text: string): string {
  return text
    .trim()
    .normalize('NFD')
    .replace(/\p{Diacritic}/gu, '')
    .toLowerCase()
}

/** Whether a name says what another one says, in whole words: "Hall" doesn't name building A. */
export function saysWords(name: string, other: string): boolean {
  return ` ${normalize(name)} `.includes(` ${normalize(other)} `)
}

export function withoutAccents(text: string): string {
  return text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
}

let buffer = new Uint8Array(0x4000)

/** The letters of a folded text, as ASCII codes. They hold until the next text is folded. */
export function foldedLetters(text: string): Uint8Array {
  if (buffer.length < text.length * 2) buffer = new Uint8Array(text.length * 4)
  const letters = buffer
  let end = 0
  let last = SPACE
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    let plain = plainCodes[code]!
    if (plain === UNKNOWN) plain = learn(code)
    if (plain === OE || plain === AE) {
      letters[end++] = plain === OE ? O : A
      plain = E
    }
    if (plain === DROPPED || (plain === SPACE && last === SPACE)) continue
    letters[end++] = plain
    last = plain
  }
  return letters.subarray(0, end > 0 && last === SPACE ? end - 1 : end)
}

const ascii = new TextDecoder()

export function textOf(letters: Uint8Array): string {
  return ascii.decode(letters)
}

// What each character becomes, worked out when it is first met.
const plainCodes = new Uint8Array(0x10000).fill(UNKNOWN)

function learn(code: number): number {
  const bare = withoutAccents(String.fromCharCode(code)).toLowerCase()
  const plain = /^[a-z0-9-]$/.test(bare) ? bare.charCodeAt(0) : ({ '': DROPPED, œ: OE, æ: AE }[bare] ?? SPACE)
  plainCodes[code] = plain
  return plain
}
