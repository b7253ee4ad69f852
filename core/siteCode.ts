import { withoutAccents } from './search/withoutAccents.ts'

const ARTICLES = ['de', 'du', 'des', 'la', 'le', 'les', 'et']

/** A new site's code: "Résidence du Parc Fleuri" gives RPF, "Gymnase" gives GYM. */
export function codeOf(name: string): string {
  const words = withoutAccents(name)
    .replace(/[^A-Za-z0-9 ]+/g, ' ')
    .split(/\s+/)
    .filter((word) => word.length > 1 && !ARTICLES.includes(word.toLowerCase()))
  const letters = words.length >= 3 ? words.map((word) => word.charAt(0)).join('') : (words[0] ?? name)
  return Array.from(letters.toUpperCase()).slice(0, 3).join('').padEnd(3, 'X')
}

/** The code itself, or the next one like it that no site has: HAL, HAL2, HAL3. */
export function freeCode(code: string, taken: readonly string[]): string {
  let free = code
  for (let number = 2; taken.includes(free); number++) free = code.slice(0, 4 - String(number).length) + number
  return free
}

/** A code that the user typed, as a site can bear it. */
export function siteCode(text = ''): string {
  return withoutAccents(text)
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, 4)
}
