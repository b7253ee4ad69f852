// Mail addresses, and what they tell of a firm.

import { comparable, normalize } from '../search/withoutAccents.ts'
import { isNobody, partsOf } from './firmNames.ts'

/**
 * The one plain address that a text is, or ''. Addresses also come from received mails and from models, and none of them
 * may bring a second recipient along.
 */
export function plainAddress(text: string | undefined): string {
  const address = text?.trim() ?? ''
  return /^[^\s\p{C}@,;:<>()[\]"\\]+@[^\s\p{C}@,;:<>()[\]"\\]+$/u.test(address) ? address : ''
}

/** The plain address that a text is, if somebody reads what arrives there; else ''. */
export function usableAddress(text: string | undefined): string {
  const address = plainAddress(text)
  return isUnread({ name: '', address }) ? '' : address
}

interface Mailbox {
  name: string
  address: string
}

/** "no-reply@", "Ne pas répondre <contact@…>" */
export function isUnread(mailbox: Mailbox): boolean {
  return isCalledLike(
    mailbox,
    /n(?:o|ot|t)[ -]?reply|pas[ -]?repondre|newsletter|infolettre|notification|mailer-daemon/,
  )
}

/** "facturation@", "Accounts <office@…>": a reminder of works is lost there. */
export function doesTheBooks(mailbox: Mailbox): boolean {
  return isCalledLike(
    mailbox,
    /(?<!manu)factur|compta|tresorerie|invoic|\bbilling\b|\baccount(?:s|ing)|bookkeeping|payroll/,
  )
}

function isCalledLike({ name, address }: Mailbox, words: RegExp): boolean {
  return [name, address.split('@')[0]!].some((text) => words.test(normalize(text)))
}

/** Providers at whose hosts anybody may write. */
const PROVIDERS = new Set(
  `gmail googlemail outlook hotmail live msn yahoo ymail icloud me mac aol gmx mail web proton protonmail zoho yandex
  orange wanadoo free sfr neuf laposte bbox numericable club-internet aliceadsl
  btinternet btopenworld btconnect sky talktalk virginmedia virgin ntlworld tiscali blueyonder plusnet
  bluewin skynet telenet proximus t-online videotron sympatico comcast`.split(/\s+/),
)

/** The host of an address that is a firm's own; '' at a provider's. */
export function ownHost(address: string | undefined): string {
  const host = plainAddress(address).split('@')[1]?.toLowerCase() ?? ''
  return PROVIDERS.has(nameOfHost(host)) ? '' : host
}

/** "legoff.co.uk" of mail.legoff.co.uk: whoever has it has all hosts beneath it. */
export function domainOf(address: string | undefined): string {
  const labels = ownHost(address).split('.')
  return labels.slice(labels.lastIndexOf(nameOfHost(labels.join('.')))).join('.')
}

/** "legoff" of mail.legoff.co.uk */
export function nameOfHost(host: string): string {
  const labels = host.split('.').slice(0, -1)
  if (labels.length > 1 && /^(?:com?|org|net|ac|gov|gouv|asso)$/.test(labels.at(-1)!)) labels.pop()
  return labels.at(-1) ?? ''
}

/** What many firms are called beside their trade: a rival's host may hold it, too. */
const COMMON = new Set(
  `holding associates associes sons fils freres brothers france ouest nord est sud north south east west batiment
  construction constructions travaux works building builders contracting service services solutions engineering
  ingenierie conseil consulting design agence atelier bureau office etudes genie revetements opc`.split(/\s+/),
)

function isOwn(word: string): boolean {
  return !COMMON.has(word) && partsOf(word).words.length > 0
}

/** What sets a firm's name apart, without accents and capitals. */
export function ownWords(company: string, atLeast = 4): string[] {
  return wordsOf(company).filter((word) => word.length >= atLeast && isOwn(word))
}

export function wordsOf(name: string): string[] {
  return normalize(name).split(/[ -]/).filter(Boolean)
}

/** Whether a host is called as the firm is, and nothing besides: legoff.fr for "Menuiserie Le Goff", but no roofing.co.uk. */
export function isNamedAfter(host: string, company: string): boolean {
  const name = letters(nameOfHost(host))
  const words = wordsOf(company)
  return (isOwn(name) || !words.includes(name)) && spells(name, words)
}

function spells(name: string, words: readonly string[]): boolean {
  return words.some((word, at) => {
    if (!name.startsWith(word)) return false
    const rest = name.slice(word.length)
    return rest === '' || spells(rest, words.toSpliced(at, 1))
  })
}

/** Whether a host is called as the firm is, or holds a word that is the firm's own. */
export function bearsName(host: string, company: string): boolean {
  const name = letters(nameOfHost(host))
  return isNamedAfter(host, company) || ownWords(company).some((word) => name.includes(word))
}

/** Whether a host says all that the firm's name says: thermique-aven.fr for "SARL Thermique de l’Aven", but no aven.fr. */
export function bearsWholeName(host: string, company: string): boolean {
  const name = letters(nameOfHost(host))
  return isNamedAfter(host, company) && wordsOf(company).every((word) => isNobody(word) || name.includes(word))
}

function letters(text: string): string {
  return comparable(text).replace(/[^\p{L}\d]/gu, '')
}
