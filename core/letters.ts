// Texts in the form in which they are searched: lower-case letters without accents, digits, hyphens and single spaces.

const SPACE = 32
const DROPPED = 0
const UNKNOWN = 255

// What each character becomes, worked out when it is first met.
const plainCodes = new Uint8Array(0x10000).fill(UNKNOWN)

function plainCode(code: number): number {
  const bare = String.fromCharCode(code)
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
  if (bare === '') return DROPPED
  return /^[a-z0-9-]$/.test(bare) ? bare.charCodeAt(0) : SPACE
}

let letters = new Uint8Array(0x4000)

/** The letters of a folded text, as ASCII codes. They hold until the next text is folded. */
export function foldedLetters(text: string): Uint8Array {
  if (letters.length < text.length) letters = new Uint8Array(text.length * 2)
  let end = 0
  let last = SPACE
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at)
    let plain = plainCodes[code]!
    if (plain === UNKNOWN) plain = plainCodes[code] = plainCode(code)
    if (plain === DROPPED || (plain === SPACE && last === SPACE)) continue
    letters[end++] = last = plain
  }
  return letters.subarray(0, end > 0 && last === SPACE ? end - 1 : end)
}

export function normalize(text: string): string {
  return textOf(foldedLetters(text))
}

export function textOf(codes: Uint8Array): string {
  let text = ''
  // A call takes only so many arguments.
  for (let at = 0; at < codes.length; at += 8192) text += String.fromCharCode(...codes.subarray(at, at + 8192))
  return text
}
