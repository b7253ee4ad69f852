// What every extracted text goes through, whichever file it comes from.

import { MAX_TEXT } from '../core/fileSizeLimits.ts'

/** A text with plain line ends, single spaces and no more than one empty line in a row. */
export function clean(text: string): string {
  return text
    .replace(/\r\n?/g, '\n')
    .replace(/[ \t\u00a0]+/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

export function clamp(text: string): string {
  return text.length > MAX_TEXT ? `${text.slice(0, MAX_TEXT)} […]` : text
}

/** How many pages a text without pages of its own would fill. */
export function pagesOfText(text: string): number {
  return Math.max(1, Math.ceil(text.length / 3000))
}

/** A text file's content: a byte-order mark decides, else UTF-8, else the encoding of older French Windows programs. */
export function decodeText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1252').decode(bytes)
  }
}

/** The words of an HTML body, without its tags, style sheets and comments. */
export function htmlText(html: string): string {
  return markQuotes(linesOf(html.replace(/<(style|script|title)\b[^]*?<\/\1\s*>|<!--[^]*?-->/gi, ' ')))
    .replace(/<[^>]*>/g, ' ')
    .replace(/[ \t]+/g, (blanks) => (blanks.includes('\t') ? ' · ' : ' '))
    .replace(/^ (?:· )?|(?: ·)? $/gm, '')
    .replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (entity, decimal, hexadecimal, name) => {
      const code = decimal ? Number(decimal) : parseInt(hexadecimal, 16)
      if (!name) return code <= 0x10ffff ? String.fromCodePoint(code) : entity
      return SIGNS[name] ?? accentedLetter(name) ?? entity
    })
}

/** Line ends where the page shows them, and a tab after each cell of a table. */
function linesOf(html: string): string {
  return html
    .replace(/<pre\b/i.test(html) ? /[ \t]+/g : /\s+/g, ' ')
    .replace(/(?:<\/(?:p|div)> ?)?<\/t[dh]>(?: ?<t[dh]\b[^>]*> ?(?:<div\b[^>]*>)?)?/gi, '\t')
    .replace(/<\/(?:p|h\d|tr|li|table)>/gi, '\n\n')
    .replace(/<\/div> ?<div\b[^>]*>|<\/?(?:br|hr|div)\b[^>]*>/gi, '\n')
}

/** The older mail that a reply carries, marked as in a plain text. */
function markQuotes(html: string): string {
  const open: boolean[] = []
  return html
    .split(/(<\/?blockquote\b[^>]*>)/i)
    .map((part) => {
      if (/^<\/blockquote/i.test(part)) open.pop()
      else if (/^<blockquote/i.test(part)) open.push(/type=.?cite|_quote/i.test(part))
      else return open.includes(true) ? part.replace(/<[^>]*>/g, ' ').replace(/^(?=.*\S)/gm, '&gt; ') : part
      return '\n'
    })
    .join('')
}

/** The named signs of French and English messages. */
const SIGNS: Record<string, string> = {
  nbsp: ' ',
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  lsquo: '‘',
  rsquo: '’',
  ldquo: '“',
  rdquo: '”',
  laquo: '«',
  raquo: '»',
  ndash: '–',
  mdash: '—',
  hellip: '…',
  bull: '•',
  middot: '·',
  deg: '°',
  euro: '€',
  oelig: 'œ',
  OElig: 'Œ',
}

const ACCENTS: Record<string, string> = {
  grave: '\u0300',
  acute: '\u0301',
  circ: '\u0302',
  tilde: '\u0303',
  uml: '\u0308',
  cedil: '\u0327',
}

/** "eacute" is é. */
function accentedLetter(name: string): string | undefined {
  const accent = ACCENTS[name.slice(1)]
  return accent && (name.charAt(0) + accent).normalize('NFC')
}
