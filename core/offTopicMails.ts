// All mail of the people whom a site follows is copied into its dossier, whatever it is about. What a model found to be
// about something else stays there for the user to see, and so does an answer to another site's reminder. It answers no
// question about the site, and goes to no model.

import { isOfReminder } from './search/dropQuotesAndSignatures.ts'
import { STOPWORDS } from './search/ignoredWords.ts'
import { normalize } from './search/withoutAccents.ts'
import { liesWithMail, MESSAGE_FILE } from './siteFolderNames.ts'
import type { Piece } from './siteRecords.ts'
import type { WorksheetContext } from './worksheetRecords.ts'

/** A piece whose judged bearing on the site is below this value does not concern the site. */
const OFF_TOPIC = 0.2
/** An answer to a reminder that was sent from elsewhere speaks of that site's actions, which bear the same numbers. */
const SURELY_ON_TOPIC = 0.8

interface Judged {
  pieces: readonly Piece[]
  site: Pick<WorksheetContext['site'], 'name' | 'code'>
}

/**
 * The mails that are about something else, and what came with them. Where any of that names the site, all of it is about the
 * site. An action's number tells nothing: every register begins with A-001.
 */
export function offTopicIn({ pieces, site }: Judged): Piece[] {
  const deliveries = judgedOffTopic(pieces).filter((delivery) => !delivery.some((piece) => isNamedIn(piece, site)))
  return [...new Set(deliveries.flat())]
}

const answering = new WeakMap<readonly Piece[], Pick<WorksheetContext, 'pieces' | 'offTopic'>>()

/** A site as whatever answers for it may read it. Every context of a worksheet comes from here. */
export function withoutOffTopic(ctx: WorksheetContext): WorksheetContext {
  const offTopic = offTopicIn(ctx)
  if (offTopic.length === 0) return ctx
  // What was looked up in a list is remembered under it, so the same pieces have to be the same list.
  const known = answering.get(ctx.pieces)
  if (known?.offTopic?.length === offTopic.length && known.offTopic.every((piece, at) => piece === offTopic[at])) {
    return { ...ctx, ...known }
  }
  const left = new Set(offTopic)
  const lists = { pieces: ctx.pieces.filter((piece) => !left.has(piece)), offTopic }
  if (Object.isFrozen(ctx.pieces)) {
    Object.freeze(lists.pieces)
    answering.set(ctx.pieces, lists)
  }
  return { ...ctx, ...lists }
}

const judged = new WeakMap<readonly Piece[], Piece[][]>()

/** Each such mail, followed by its attachments: they lie in its folder. */
function judgedOffTopic(pieces: readonly Piece[]): Piece[][] {
  const known = judged.get(pieces)
  if (known) return known
  // The code in a letter's subject is the one that its site had then.
  const sent = pieces.flatMap(({ kind, title }) => (kind === 'reminder' && isOfReminder(title) ? normalize(title) : []))
  const mails = pieces.filter(isDoubtful).filter(({ title }) => {
    const subject = normalize(title)
    return !sent.some((letter) => subject.includes(letter))
  })
  const folders = new Set(mails.filter(hasOwnFolder).map(folderOf))
  const beside = folders.size > 0 ? pieces.filter((piece) => folders.has(folderOf(piece))) : []
  const byFolder = Map.groupBy(beside, folderOf)
  const found = mails.map((mail) => {
    return [mail, ...(byFolder.get(folderOf(mail)) ?? []).filter((piece) => piece !== mail)]
  })
  if (Object.isFrozen(pieces)) judged.set(pieces, found)
  return found
}

/** As a model found. Where none was asked, only an answer to a reminder is doubtful. */
function isDoubtful({ kind, title, aboutSite }: Piece): boolean {
  if (kind === 'email' && isOfReminder(title)) return (aboutSite ?? 0) < SURELY_ON_TOPIC
  return aboutSite !== undefined && aboutSite < OFF_TOPIC
}

/** A mail that the user saved elsewhere says nothing of its neighbours. */
function hasOwnFolder({ href = '' }: Piece): boolean {
  return href.endsWith(MESSAGE_FILE) && liesWithMail(href)
}

function folderOf({ href = '' }: Piece): string {
  return href.slice(0, Math.max(href.lastIndexOf('/'), href.lastIndexOf('\\')) + 1)
}

const named = new WeakMap<Piece, { of: Judged['site']; isNamed: boolean }>()

function isNamedIn(piece: Piece, { name, code }: Judged['site']): boolean {
  const known = named.get(piece)
  if (known?.of.name === name && known.of.code === code) return known.isNamed
  // Joining them would copy the long one.
  const isNamed = [piece.title, piece.text].some((text) => holdsName(text, name) || holdsCode(text, code))
  named.set(piece, { of: { name, code }, isNamed })
  return isNamed
}

function holdsCode(text: string, code: string): boolean {
  return text.includes(code) && text.split(/[^\p{L}\d]+/u).includes(code)
}

const ACCENTS = String.raw`\u00c0-\u036f`
const BETWEEN = String.raw`\W+(?:\w{1,3}\W+){0,3}`

/** The last name that was looked for: most of its longest word, which few texts hold, and all of it. */
let last = { name: '', patterns: [/(?!)/] }

/** "La RESIDENCE des Erables" is "Résidence « Les Érables »". Folding hundreds of long texts to see that would be felt. */
function holdsName(text: string, name: string): boolean {
  if (last.name !== name) {
    const words = normalize(name).split(/[ -]+/)
    const own = words.filter((word) => word && !STOPWORDS.has(word))
    const letters = own.map((word) => word.replace(/[aceinouy]+/g, (run) => `[${run}${ACCENTS}]+`))
    const [longest = '(?!)'] = letters.toSorted((a, b) => b.length - a.length)
    const whole = `(?<![a-z\\d${ACCENTS}])${letters.join(BETWEEN)}(?![a-z\\d${ACCENTS}])`
    last = { name, patterns: [longest.replace(/^\[.*?\]\+/, ''), whole].map((pattern) => new RegExp(pattern, 'i')) }
  }
  return last.patterns.every((pattern) => pattern.test(text))
}
