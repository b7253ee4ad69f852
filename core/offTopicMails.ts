// All mail of the people whom a site follows is copied into its dossier, whatever it is about. What a model found to be
// about something else stays there for the user to see. It answers no question about the site, and goes to no model.

import { STOPWORDS } from './search/ignoredWords.ts'
import { normalize } from './search/withoutAccents.ts'
import { cameByMail } from './siteFolderNames.ts'
import type { Piece } from './siteRecords.ts'
import type { WorksheetContext } from './worksheetRecords.ts'

/** A piece whose judged bearing on the site is below this value does not concern the site. */
const OFF_TOPIC = 0.2

export interface Judged {
  pieces: readonly Piece[]
  site: Pick<WorksheetContext['site'], 'name' | 'code'>
  register: readonly { ref: string }[]
}

/**
 * The mails that were judged to be about something else, and what came with them. Where any of that names the site or one of
 * its actions, all of it is about the site.
 */
export function offTopicIn({ pieces, site, register }: Judged): Piece[] {
  const deliveries = judgedOffTopic(pieces)
  if (deliveries.length === 0) return []
  const refs = new Set(register.map(({ ref }) => ref))
  const isOff = (piece: Piece) => {
    const named = namedIn(piece, site)
    return !named.site && !named.refs.some((ref) => refs.has(ref))
  }
  return deliveries.filter((delivery) => delivery.every(isOff)).flat()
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
  const mails = pieces.filter(({ aboutSite = 1 }) => aboutSite < OFF_TOPIC)
  const fetched = mails.length > 0 ? pieces.filter(({ href = '' }) => cameByMail(href)) : []
  const byFolder = Map.groupBy(fetched, folderOf)
  const found = mails.map((mail) => {
    return [mail, ...(byFolder.get(folderOf(mail)) ?? []).filter((piece) => piece !== mail)]
  })
  if (Object.isFrozen(pieces)) judged.set(pieces, found)
  return found
}

function folderOf({ href = '' }: Piece): string {
  return href.replace(/[^/\\]*$/, '')
}

interface Named {
  of: Judged['site']
  site: boolean
  refs: string[]
}

const named = new WeakMap<Piece, Named>()

/** What a piece itself says: a model may have tied what it promises to an action that it doesn't name. */
function namedIn(piece: Piece, { name, code }: Judged['site']): Named {
  const known = named.get(piece)
  if (known?.of.name === name && known.of.code === code) return known
  // Joining them would copy the long one.
  const texts = [piece.title, piece.text]
  const found = {
    of: { name, code },
    site: texts.some((text) => holdsName(text, name) || holdsCode(text, code)),
    refs: piece.refs.filter((ref) => texts.some((text) => text.includes(ref) || text.includes(ref.toLowerCase()))),
  }
  named.set(piece, found)
  return found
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
