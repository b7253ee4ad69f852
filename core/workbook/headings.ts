// What the headings of a list name, in the words that people write over their columns.

import { workbookDate } from '../dates.ts'
import { comparable } from '../search/foldedLetters.ts'

export type Field = 'ref' | 'tradeCode' | 'owner' | 'deadline' | 'status' | 'description' | 'place'

/** Any of the patterns. Headings are looked into without accents and capitals. */
export function anyOf(...patterns: string[]): RegExp {
  return new RegExp(patterns.join('|'))
}

/** The end of a piece of work, as a column for its day or its tick calls it. */
const END = anyOf(
  'sold|clos|clotur|ferm|leve|realis|termin|achev|complet|resolu',
  'done|finished|fixed|rectified|resolved|cleared|signed off',
).source
const PLANNED = 'prevu|prevision|souhait|cible|au plus tard|planned|target|forecast|expected'

/** Where two fields claim the same word of a heading, the first of this list has it. */
const HEADINGS: Record<Field, RegExp> = {
  ref: anyOf(
    String.raw`^(?!n[°º] ?(?:de |du )?lots?\b)(?:ref(?!erent)|n[°º]|num|id\b)`,
    String.raw`^(?:action|point|tache|item|snag|defect|task)s? ?(?:n[°º]|num|no\b|id\b|ref\b|#)`,
    String.raw`^(?:no\.?|#|item)$`,
  ),
  tradeCode: /^(?:n[°º] ?(?:de |du )?)?lots?(?![a-z])|^trade|corps d.etat/,
  owner: anyOf(
    String.raw`entreprise|^ent\b|societ|\bresp\b|responsab|referent|\bqui\b|^concernee?s?$|pilote|porteur|acteur|intervenant|affecte`,
    String.raw`\bequipes?\b|(?:faire|realiser) par\b`,
    String.raw`owner|contractor|company|responsib|assign|^who\b|^by(?: whom?)?$|^action by\b(?! (?:when|date))`,
  ),
  deadline: anyOf(
    String.raw`echeance|delai|date (?:limite|prevue|butoir|cible|recalee)|nouvelle date|^(?:recalee|revisee)$|^reportee? au`,
    String.raw`^quand\b|pour (?:le|quand)|avant le|^a \w+(?:er|ir|re) (?:le|avant|pour|d.ici)\b`,
    String.raw`deadline|\bdue|target date|by when|^when$`,
    // "Date de levée prévue", "Planned completion"
    String.raw`^(?=.*\b(?:${PLANNED}))(?=.*\b(?:${END}))`,
  ),
  status: anyOf(
    String.raw`statut|\betat|status|avancement|^progress|\bfait(?!.* par\b)|\bok\b`,
    String.raw`^(?:date (?:de |d.|of )?(?:la )?|reserves? )?(?:${END})(?!.* (?:par|by)\b)`,
  ),
  description: anyOf(
    String.raw`action|description|libell|\bobjets?\b|tache|point(?!age)|designation|intitule|\btitres?\b|\bsujets?\b`,
    String.raw`prestation|travaux|\bdemandes?$|observation|remarque|^quoi\b|\ba \w+(?:er|ir|re)\b(?! par)`,
    String.raw`reserve|constat|\bdefauts?\b|anomalie|conformite|probleme|^nature$`,
    String.raw`\btasks?\b|\btitle|\bdefects?\b|\bsnags?\b|\bissue$|\bfindings?\b|\bwork item|^items |\bworks\b|remark|^to.?do\b`,
  ),
  place: anyOf(
    String.raw`^(?:ou|lieux?|localisation|emplacement|locaux|local|pieces?|etages?|niveaux?|batiments?|bat|logements?)\b`,
    String.raw`^(?:appart\w*|appt|zones?|secteurs?|escaliers?|cages?|facades?|chambres?|villas?)\b`,
    String.raw`^(?:where|locali[sz]ation|location|areas?|rooms?|plots?|units?|floors?|levels?|blocks?|flats?)\b`,
  ),
}
const FIELDS = Object.keys(HEADINGS) as Field[]

/** A heading as it is looked into: on one line, without accents and capitals. */
export function plainHeading(cell: string): string {
  return comparable(cell).replace(/[\s_]+/g, ' ')
}

/** What a plain heading names: the field whose word comes first, so that "Responsable de l’action" is an owner. */
export function fieldOf(heading: string): Field | undefined {
  let found: Field | undefined
  let first = Infinity
  for (const field of FIELDS) {
    const position = heading.search(HEADINGS[field])
    if (position >= 0 && position < first) {
      found = field
      first = position
    }
  }
  return found
}

export function mentions(heading: string, field: Field): boolean {
  return HEADINGS[field].test(heading)
}

const ENDED = new RegExp(String.raw`\b(?:${END}|fait\b|ok\b)`)

/** Under "Fait", "Levée le" or "Date de clôture", a tick or a day tells that the work is done. */
export function tellsEnd(heading: string): boolean {
  return mentions(heading, 'status') && ENDED.test(heading) && !mentions(heading, 'deadline')
}

/** Made of the words of headings alone, which "Entreprise Martin" and "Délai à confirmer" are not. */
export function isBare(heading: string): boolean {
  const words = withoutHints(heading).match(/[a-z\d]+/g) ?? []
  return words.every((word) => HEADING_WORDS.has(word) || HEADING_WORDS.has(word.replace(/s$/, '')))
}

const HEADING_WORDS = new Set(
  `n no num numero ref reference id item lot trade corp etat statut status avancement fait entreprise societe resp
  responsable responsible referent qui quand quoi who what when owner contractor company pilote porteur acteur
  intervenant assigned assignee equipe echeance delai deadline due date limite prevue prevu butoir cible target action
  description libelle objet tache task point a au de du d l la le des et en par pour avant by to of for on when faire
  mener realiser traiter engager lever levee leve corrective concerne concernee charge initiale initial nouvelle
  titulaire nom name technique package contractuel contractuelle fin realisation realise cloture closed completed done
  ordre jour reserve sujet constat designation intitule defaut defect snag vigilance discussion aborde evoque raised
  localisation location piece room batiment etage observation commentaire remarque comment`.split(/\s+/),
)

/** Not so a label with its value ("Entreprise : Durand"), a reference ("Réf. PA-07") or a sentence. */
export function looksLikeHeading(cell: string): boolean {
  const words = withoutHints(cell)
  return words.length <= 80 && !/:\s*\S/.test(words) && !/^(?:ref|n[°º]|num|lot)\D{0,12}\d/.test(words)
}

/** A heading without what it tells in brackets, its year and its day. */
function withoutHints(heading: string): string {
  return heading.replace(/\(.*?(?:\)|$)|\b\d{1,2}\/\d{1,2}(?:\/\d{2,4})?\b|\b20\d\d\b|jj\/mm\S*|dd\/mm\S*/g, ' ').trim()
}

export function isDate(cell: string): boolean {
  return workbookDate(cell, 'day-first') !== ''
}

/** A day or a number: a cell of data, or the heading of a meeting's column. */
export function isValue(cell: string): boolean {
  return isDate(cell) || /^[\d\s.,]+$/.test(cell)
}
