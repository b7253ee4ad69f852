// Titles that say where the work of the lines below them is, and how places stand in each other.

import { placeIn } from '../../register/actionPlace.ts'
import { plainHeading } from './columnHeadings.ts'
import { isName, isNameOrTrade, isTrade, LINES, partsOfTitle } from './namesInTitles.ts'

/** Whether a title can be nothing but a place: "SÉJOUR", "R+1 – Bureaux", "Appartement 3 – Mme Riou" */
export function isPlace(title: string): boolean {
  return (isRoom(title) || isShared(title) || placeIn(title) === title.replace(BESIDE_FLAT, '')) && !saysMore(title)
}

/** Whether more than a name, a trade or a place stands beside the name of a title: "RDC - porte qui frotte". */
export function saysMore(title: string): boolean {
  const [, ...beside] = partsOfTitle(title)
  return beside.some((part) => !isNameOrTrade(part) && !isRoom(part))
}

/** What stands behind a flat: "Appartement 3 – Mme Riou", "Appt 3 (T2)", "Logement 3 - 2e étage" */
const BESIDE_FLAT =
  /[\s,:(–-]+(?:M\.|MM\.|Mr|Mme|Mlle|Mrs|Ms|Miss|Famille|SCI|[TF]\d|RDC|R\+\d|\d+(?:er|e|[èe]me) [ée]tage)(?!\p{L}).*$/u

/** Where the lines are that stand below a title, itself below another place. */
export function placeUnder(title: string, above: string): string {
  if (GENERAL.test(plainHeading(title))) return ''
  if (isShared(title)) return title
  if (isRoom(title)) return within(above, title)
  const own = placeIn(title)
  if (isFlat(own)) return flatBelow(above, own)
  return own || (isTrade(title) ? above : withoutRoom(above))
}

/** The next flat is in the same building: "Bâtiment A, Appartement 4" */
function flatBelow(above: string, flat: string): string {
  const isBuilding = (part: string) => part !== '' && placeIn(part) === part && !isFlat(part) && !isRoom(part)
  return [...above.split(', ').filter(isBuilding), flat].join(', ')
}

/** The flat that a text begins with which may be a title, where another one is above: "Appartement 8 - inoccupé" */
export function nextFlat(text: string, above: string): string {
  const own = placeIn(text)
  return isFlat(above) && isFlat(own) && text.startsWith(own) ? flatBelow(above, own) : ''
}

/** "Dortoir", "Salle de change", "Chambre enfants" */
export function mayNameRoom(text: string): boolean {
  return isName(text) || beginsLikeRoom(text)
}

export function beginsLikeRoom(text: string): boolean {
  const [first = ''] = text.split(' ')
  return /^(?:salle|local|espace)s?$/i.test(first) || isOneRoom(first)
}

/** "DIVERS", "Points généraux": they are nobody's, and nowhere. */
export function isGeneral(title: string): boolean {
  return GENERAL.exec(plainHeading(title))?.[1] === ''
}

/** "Général / divers", too, stands below the last building, and is not in it. */
const GENERAL = new RegExp(`^(?:${LINES} )?(?:divers|general(?:ites?)?|generaux|misc(?:ellaneous)?)((?: ?[/&-].*)?)$`)

/** "PARTIES COMMUNES" belong to no flat. */
function isShared(title: string): boolean {
  return /^(?:parties? communes?|communs|common (?:parts|areas)|exterieurs?|external(?:s| works| areas))$/.test(
    plainHeading(title),
  )
}

/** "SUITE PARENTALE" is the next room, whatever that is. */
export function withoutRoom(place: string): string {
  const parts = place.split(', ')
  return parts.filter((part) => !isOneRoom(part)).join(', ')
}

/** "Appartement 3, Cuisine". Outside of flats "B / hall" may stand below "BÂTIMENT A". */
export function within(place: string, own: string): string {
  if (!own || !place) return own || place
  if (!isRoom(own) && (!isFlat(place) || /\d/.test(own))) return own
  // A floor is in no flat.
  const isBeside = (part: string) => isOneRoom(part) || (isFloor(own) && (isFloor(part) || isFlat(part)))
  return [...place.split(', ').filter((part) => !isBeside(part)), own].join(', ')
}

/** "Appartement 3", "Bâtiment A, Appartement 3", "R+1 - Logement 11" */
export function isFlat(place: string): boolean {
  return /(?:^|, | [-–] )(?:app|apt|log|flat|plot|unit|classe?)/i.test(place)
}

const ROOM = new RegExp(
  '^(?:(?:grande?|petite?|main|master) )?(?:' +
    'salle (?:a manger|de classe|de reunion|de bains?|de douches?|d.eau)|sdb|sde|wc|toilettes?|sanitaires?|douches?|' +
    'cuisine|sejour|salon|entree|ch(?:\\.|bre|ambre)?|bureau|couloir|degagement|circulations?|cellier|buanderie|dressing|hall|palier|' +
    '(?:cage (?:d.)?)?escalier|loge|garage|cave|terrasse|balcon|loggia|jardin|hall d.entree|parking|cour|facade|toiture|combles|' +
    'salle|local(?: [a-z]+)?|accueil|sas|vestiaires?|preau|refectoire|infirmerie|bibliotheque|gymnase|' +
    '(?:bath|bed|class|cloak|dining|living|meeting|plant|shower|utility) ?room|bed|utility|cloaks|kitchen|lounge|toilets?|' +
    'en.?suite|study|hallway|corridor|landing|lobby|stairs?|staircase|office|reception|balcony|terrace|garden|' +
    'car park|courtyard|entrance|bin store' +
    ')(?: (?:\\d+|[a-z]|nord|sud|est|ouest|north|south|east|west|rdc|r[+]\\d))?$',
)

const FLOOR =
  /^(?:rdc|rez.de.chaussee|r ?[+-] ?\d+|sous.sol|basement|etage|(?:\d+(?:er|e|eme|st|nd|rd|th)|ground|first|second) (?:etage|floor))(?: [-–] .*)?$/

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
