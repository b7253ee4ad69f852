// The titles between the lines of a list, and what they say of the lines below them.

import { isNobody, partsOf } from '../../register/firmNames.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { isAboutDefects, isAnswer, isBare, plainHeading } from './columnHeadings.ts'
import { isOfDoneLines, saysFinished, saysNotDone } from './doneWords.ts'

/** What the title of a part says of the lines below it. */
export interface Part {
  isDone: boolean
  /** Its firm, or else its trade. */
  owner: string
  place: string
}

export const NO_PART: Part = { isDone: false, owner: '', place: '' }

/** The part that begins with a title, in a list that is as a whole done, or one firm's. */
export function partUnder(title: string, { place }: Part, whole: Part): Part {
  return {
    isDone: isTitleOfDone(title) || (whole.isDone && !saysNotDone(title)),
    owner: firmIn(title) || (isTrade(title) && !isRoom(title) ? title.replace(LOT, '') : whole.owner),
    place: placeUnder(title, place),
  }
}

/** "Terminé (12)", "Points traités", "Soldé depuis la réunion 12", but not "Vérifier que les joints sont terminés" */
function isTitleOfDone(title: string): boolean {
  const state = stateIn(title)
  // "Solde" is what is left, and "Réalisé le 14/12" tells when the visit was.
  const word = /^\P{L}*(\p{L}+ée?)(?= depuis |\P{L}*$)/iu.exec(title)?.[1]
  return (isOfDoneLines(state) && isBare(state)) || (word !== undefined && saysFinished(word))
}

/** What a title says of its lines, without what they are, how many, and since when: "Actions en cours", "Fait le 12/12" */
function stateIn(title: string): string {
  return plainHeading(title)
    .replace(/ (?:(?:le|au|on) \d|depuis\b|since\b).*$/, '')
    .replace(/^[^a-z]+|[^a-z]+$/g, '')
    .replace(/^(?:actions?|points?|reserves?|sujets?|taches?|travaux) | (?:actions?|items?|points?|out)$/g, '')
}

/** "En cours", "Open items", "Points traités" */
function isState(title: string): boolean {
  const state = stateIn(title)
  // "À nettoyer" is a defect.
  return (
    (isAnswer(state) && !/^a (?!faire|lever|venir)/.test(state)) ||
    /^(?:open|ouverte?s?|en suspens|on hold)$/.test(state) ||
    isTitleOfDone(title)
  )
}

/** "LOT 04 – COUVERTURE" */
const LOT = /^lot[\s\d]*[-–:]?\s*(?=\p{L})/iu

function placeUnder(title: string, above: string): string {
  if (OF_NO_PART.test(plainHeading(title))) return ''
  if (isShared(title)) return title
  if (isRoom(title)) return within(above, title)
  const parts = above.split(', ')
  // "SUITE PARENTALE" is the next room, whatever that is.
  return placeIn(title) || (isTrade(title) ? parts : parts.filter((part) => !isOneRoom(part))).join(', ')
}

/** "DIVERS", "Général / divers" stand below the last building, and are not in it. */
const OF_NO_PART = /^(?:divers|general(?:ites?)?|misc(?:ellaneous)?)(?: ?[/&-].*)?$/

/** "PARTIES COMMUNES" belong to no flat. */
function isShared(title: string): boolean {
  return /^(?:parties? communes?|communs|common (?:parts|areas)|exterieurs?|external(?:s| works| areas))$/.test(
    plainHeading(title),
  )
}

/** "Appartement 3, Cuisine". Outside of flats "B / hall" may stand below "BÂTIMENT A". */
export function within(place: string, own: string): string {
  if (!own || !place) return own || place
  if (!isRoom(own) && (!FLAT.test(place) || /\d/.test(own))) return own
  // A floor is in no flat.
  const isBeside = (part: string) => isOneRoom(part) || (isFloor(own) && (isFloor(part) || FLAT.test(part)))
  return [...place.split(', ').filter((part) => !isBeside(part)), own].join(', ')
}

const FLAT = /^(?:app|apt|log|flat|plot|unit|classe?)/i

const ROOM = new RegExp(
  '^(?:(?:grande?|petite?|main|master) )?(?:' +
    'salle (?:a manger|de classe|de reunion|de bains?|de douches?|d.eau)|sdb|sde|wc|toilettes?|sanitaires?|douches?|' +
    'cuisine|sejour|salon|entree|chambre|bureau|couloir|degagement|circulations?|cellier|buanderie|dressing|hall|palier|' +
    '(?:cage d.)?escalier|loge|garage|cave|terrasse|balcon|loggia|jardin|hall d.entree|parking|cour|facade|toiture|combles|' +
    'local [a-z]+|accueil|sas|vestiaires?|preau|refectoire|infirmerie|bibliotheque|gymnase|' +
    '(?:bath|bed|class|cloak|dining|living|meeting|plant|shower|utility) ?room|bed|utility|cloaks|kitchen|lounge|toilets?|' +
    'en.?suite|study|hallway|corridor|landing|lobby|stairs?|staircase|office|reception|balcony|terrace|garden|' +
    'car park|courtyard|entrance|bin store' +
    ')(?: (?:\\d|[a-z]|nord|sud|est|ouest|north|south|east|west|rdc|r[+]\\d))?$',
)

const FLOOR =
  /^(?:rdc|rez.de.chaussee|r ?[+-] ?\d+|sous.sol|basement|(?:\d+(?:er|e|eme|st|nd|rd|th)|ground|first|second) (?:etage|floor))(?: [-–] .*)?$/

/** "Salle de bains", "Kitchen", "Chambre 2", "R+1 – Bureaux" */
export function isRoom(title: string): boolean {
  return isOneRoom(title) || isFloor(title)
}

function isOneRoom(title: string): boolean {
  return ROOM.test(plainHeading(title))
}

function isFloor(title: string): boolean {
  return FLOOR.test(plainHeading(title))
}

/** "LOT 02 – GROS ŒUVRE – Ent. DURAND" */
function firmIn(title: string): string {
  return firmNamedIn(title) || firmBehindTrade(title) || (isCalledAfterTrade(title) ? title : '')
}

/** "Hamel Peinture", "Plomberie" */
export function isOfFirm(title: string): boolean {
  return firmIn(title) !== '' || isTrade(title)
}

/** "Entreprise Roy", but not "Relancer l’entreprise de nettoyage" */
function firmNamedIn(title: string): string {
  const named = /(?<!\p{L})(?:ent|entreprise|soci[ée]t[ée]|contractor|company)(?: ?:|\.| ) ?(?!tou|all\b)([^–—(|]+)/iu
  const name = named.exec(title)?.[1]?.trim() ?? ''
  return /^[\p{Lu}\d]/u.test(name) ? name : ''
}

/** "MAÇONNERIE JEANNIN", "Geddes Joinery", but not "Réserves MOE" */
function isCalledAfterTrade(title: string): boolean {
  const { words, trades } = partsOf(title)
  const [name = ''] = words
  const isFirm = trades.length > 0 && words.length === 1 && !isRoom(name) && !isBare(name)
  return isFirm && !/\d/.test(title) && NAME.test(title)
}

/** Whether a name can be nothing but a firm's: "Hamel Peinture", "SARL Tivoli", "Harrow Ltd" */
export function isFirmsName(name: string): boolean {
  return isCalledAfterTrade(name) || LEGAL_FORM.test(name)
}

const LEGAL_FORM = /^(?:sarl|sas|sasu|eurl|ets) | (?:sarl|sas|sasu|eurl|(?:&|et) fils|fr[èe]res|ltd|limited|llp|plc)$/i

/** "LOT 02 PEINTURE - Durand et Fils", "ROOFING: Harrow Ltd" */
function firmBehindTrade(title: string): string {
  const [, trade = '', firm = ''] = /^(.+?)(?: [-–—]|:) ((?:[^-–—:]|(?<=\p{L})-(?=\p{L}))+)$/u.exec(title) ?? []
  const isHeading = trade === trade.toUpperCase() || /^lot\b/i.test(trade)
  return isHeading && isTrade(trade) && !isTrade(firm) && NAME.test(firm) ? firm : ''
}

export function isName(text: string): boolean {
  return NAME.test(text)
}

/**
 * Of the titles of a list's parts those that are firms: where one surely is and none is a place, all names that say nothing
 * else. Beside "Entreprise Roy" only "SARL Gallo" is one, and not "Administratif".
 */
export function firmsAmong(titles: readonly string[]): string[] {
  if (titles.some((title) => isPlace(title) || placeIn(title))) return []
  if (isOfLot(titles[0]!)) return titles.filter(isFirmsName)
  if (!titles.some((title) => firmIn(title) !== '')) return []
  // "Phase 2" is none.
  const says = [isTitleOrNote, isTrade, isAboutDefects, saysNotDone, (title: string) => /\d$/.test(title)]
  return titles.filter((title) => isName(title) && !says.some((isOther) => isOther(title)))
}

/** Whether the part of the firm above may end at a text: at "Sécurité" or "Mabat", but not at "Planning à jour" or "Terminé". */
export function mayEndFirm(text: string): boolean {
  return (isName(text) || isTrade(text)) && !isTitleOrNote(text)
}

/** Its words begin with capitals, but for the little ones. */
const NAME =
  /^(?:(?:[dl]['’]|de|du|des|la|le|les|et|and|of|the|&|fils|frères|associés)(?:(?<=['’])| |$)|[\p{Lu}\d][^\s]*(?: |$))+$/u

/** What can be nothing else: "SÉJOUR", "Actions en cours", "Entreprise Roy", "Total", "Légende : rouge = retard" */
export function isTitleOrNote(text: string): boolean {
  return (
    /^total\b[\s:\d]*$|=|:$|^(?:prochaine r[ée]union|next meeting)\b.*\d/i.test(text) ||
    isState(text) ||
    isPlace(text) ||
    isOfLot(text) ||
    isForAll(text) ||
    /^(?:divers|generalites|misc(?:ellaneous)?)$/.test(plainHeading(text))
  )
}

export function isPlace(text: string): boolean {
  return isRoom(text) || isShared(text) || placeIn(text) === text.replace(BESIDE_FLAT, '')
}

/** "Entreprise Roy", "LOT 02 - GROS ŒUVRE", "ROOFING: Harrow Ltd": it says itself that it is one. */
export function isOfLot(title: string): boolean {
  return firmNamedIn(title) !== '' || firmBehindTrade(title) !== '' || (/^lot\b/i.test(title) && isTrade(title))
}

/** "Tous corps d’état", "All trades" */
function isForAll(title: string): boolean {
  return /^(?:tou(?:te)?s|all)\b/i.test(title) && isNobody(title)
}

/** What stands behind a flat: "Appartement 3 – Mme Riou", "Appt 3 (T2)", "Logement 3 - 2e étage" */
const BESIDE_FLAT =
  /[\s,:(–-]+(?:M\.|MM\.|Mr|Mme|Mlle|Mrs|Ms|Miss|Famille|SCI|[TF]\d|RDC|R\+\d|\d+(?:er|e|[èe]me) [ée]tage)(?!\p{L}).*$/u

/** "LOT 02 - GROS ŒUVRE" */
export function isTrade(text: string): boolean {
  const { words, trades } = partsOf(text)
  const isLot = /^lot\b/i.test(text)
  // "Charpente bois" behind its number, but not "Façade nord".
  const others = words.filter((word) => !/^\d+$/.test(word)).length
  return (isLot || trades.length > 0) && others <= (isLot && trades.length > 0 ? 1 : 0)
}

/** "Nettoyer la façade", "Vérifier que les joints sont terminés", "Relancer l’entreprise Mabat" */
const ORDER =
  /^[\p{L}’']+(?:er|ir|re)(?: et)?(?: \p{L}+(?:er|ir|re))? (?:l[ea]s?|l['’].*|une?|que?|qu['’].*|avec|entreprise) /iu
/** "Ask the contractor for a price", "Make good the threshold", but not "Outside the hall" */
const ENGLISH_ORDER =
  /^(?!(?:for|with|by|from|to|in|on|at|of|off|under|over|above|below|behind|(?:out|in)side|around|near|about|before|after|during|until|since|all|both|not) )[a-z]+(?: (?:good|sure|up|out|off|in|back|down|and [a-z]+))* (?:the|an?) /i

export function isOrder(text: string): boolean {
  return ORDER.test(text) || ENGLISH_ORDER.test(text)
}
