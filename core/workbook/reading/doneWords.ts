// Whether a line is done: one table of words for the headings of the columns and for what stands under them. Done is
// what says nothing else. A line that is wrongly open costs a click, one that is wrongly closed is never chased again.

import { besideDay } from './workbookDates.ts'
import { comparable } from '../../search/withoutAccents.ts'

/** Each line holds some alternatives of a pattern. */
function oneOf(lines: string): string {
  return `(?:${lines.trim().replace(/\s*\n\s*/g, '|')})`
}

/** Over and done with, whatever it was. */
const FINISHED = oneOf(`
  (?:sold|lev|clotur|regl|termin|achev|realis|effectu|execut)ee?|clos|fait|faite|fini|finie|sans (?:objet|suite)|quitus
  done|closed?|completed?|carried out|finished|fixed|resolved|rectified|cleared|settled`)
/** What was called off isn't to be done any more either. */
export const DONE = oneOf(`
  ${FINISHED}
  (?:trait|valid|ferm|sign|annul|abandonn)ee?|clot|recu|recue|obtenu|obtenue|ok|received|rec.?d|signed off|cancelled|withdrawn|discharged|answered`)

// Nouns are left out of these: "Pose" and "Contrôle" are still to come.
const MENDED = oneOf(`
  (?:repar|corrig|remplac|install|nettoy)ee?|posee|repris|refait|refaite|resolu|resolue|bon
  sorted|repaired|replaced|made good|attended to|fitted|installed`)
const ACCEPTED = oneOf(`
  (?:accept|verifi|constat|receptionn|control|vis)ee?|conforme|concluant|satisfaisant|accepted|approved|verified|checked|signed|comp|pass(?:ed)?
  vso|bpe|sans (?:observation|reserve|remarque)s?`)
const NOTHING_LEFT = oneOf(`
  s[./]?o|nfa|no further action|no longer (?:required|wanted)
  (?:plus )?rien a (?:reprendre|redire)`)

/** "Travaux terminés" are all of it, "Cloisons terminées" a part. */
const ALL_OF_IT = oneOf(`
  c.est|vu|seen|tout|tous|all|travaux|works?|points?|reserves?|remarques?|items?|dossier|avis`)
const WEEKDAY = '(?:lun|mar|mercre|jeu|vendre)di|(?:mon|tue|wed|thu|fri)[a-z]*'
/** When it was done, by whom, and where that was seen. */
const AROUND_IT = oneOf(`
  ${WEEKDAY}|ce (?:jour|matin)|hier|yesterday|aujourd.hui|today|depuis|par|by(?! (?:the )?(?:end|${WEEKDAY}))|avec|with|moe|moa|opc
  suite|as is|vu|ind|sur place|on site|en reunion|(?:at )?(?:cr|mtg|meeting)\\d*|(?:sans|without) (?:reserve|observation|remarque|comment|defect)s?`)

/** A part of a cell that says in one of these words that the line is done, and nothing else. */
function saysOnly(words: string): RegExp {
  return new RegExp(
    String.raw`^(?:${ALL_OF_IT} )*(?:(?:${words})(?:e?s)?(?![a-z\d])\W*)+` +
      String.raw`(?:[a-z]{2}|out|le \d\d?|\d\d?(?:st|nd|rd|th)|(?:le |on )?${AROUND_IT}(?![a-z\d]).*)?$`,
  )
}
const SAYS_DONE = saysOnly([DONE, MENDED, ACCEPTED, NOTHING_LEFT, String.raw`100 ?%?$|1$`].join('|'))
const SAYS_FINISHED = saysOnly([FINISHED, MENDED, NOTHING_LEFT].join('|'))
/** What may stand beside that: "attestation reçue", "photos jointes". */
const ASIDE = new RegExp(
  `^(?:ras|merci|thanks|thank you|(?:tres )?bien|good|parfait|(?:[a-z]+ )?(?:${DONE}|${ACCEPTED})(?: ${AROUND_IT}\\b.*)?|` +
    String.raw`(?:vu|photos?|voir|see|cr|(?:sans|no) (?:reserve|observation|remarque|comment|defect)s?)\b.*|[a-z]{1,2}|[a-z]\. ?[a-z]+)?$`,
)

/** "Levée des réserves" is still to come, "Réserves levées" are done. "Fait" is, too. */
const ENDS_DONE =
  /\b(?:^fait|^termine|(?:sold|lev|clotur|trait|regl|termin|achev|realis)ee?s|(?<=^|s )clos|closes|finie?s?|faits|done|closed(?: out)?|completed?|cleared|resolved|finished|signed off)[\s\d/.-]*$/

/** What keeps a line open, whatever else its cell says: it is denied, awaited, to come, or done in part. */
const NOT_DONE = new RegExp(
  String.raw`^(?:n|ec|af|nl|nc)$|\b\d\d? ?%|\?|\b${oneOf(`
    non|no(?![^a-z]*\\d)|ne|pas|not|never|ko|refus[a-z]*|rejet[a-z]*|reject[a-z]*|fail[a-z]*
    att|attente|await[a-z]*|waiting|pending|en cours|in progress|ongoing|bloqu[a-z]*|blocked
    reste[a-z]*|remain[a-z]*|manqu[a-z]*|missing|still|encore|toujours|outstanding|in hand|open|r?ouvert[a-z]*|relanc[a-z]*|a [a-z]+(?:er|ir|re)|to|will|next|prochaine?s?|close out|by (?:the )?(?:end|${WEEKDAY})|prevu[a-z]*|pour|for|avant|before
    (?:avec|sous|with) (?:reserve|observation|remarque|comment)s?|mais|but|sauf|except|parti(?!tion)[a-z]*
    reprise?s? par|taken over`)}\b`,
)
/** Somebody has looked at it, and sends it back. */
const REFUSED = new RegExp(
  String.raw`\b(?:(?:refus|rejet|reject|contest)[a-z]*|fail(?:s|ed)?|(?:non|pas|not) (?:${DONE}|${MENDED}|${ACCEPTED})s?|` +
    String.raw`(?:avec|sous|with) (?:reserve|observation)s?|a (?:completer|re[a-z]+(?:er|ir|re))|incompl[a-z]*|redo|do again|ko)\b`,
)
/** What only sounds so: "Sans objet", "No defects". */
const NOTHING_WRONG = new RegExp(
  String.raw`\b(?:${NOTHING_LEFT}|no longer|` +
    String.raw`(?:sans|aucune?|no) (?:reserve|observation|remarque|defaut|probleme|issue|defect|snag|comment)s?)\b`,
  'g',
)

/** "Soldé CR 17", "OK vu sur place", "100 %" */
export function saysDone(cell: string): boolean {
  return saysNothingBut(SAYS_DONE, cell)
}

/** "Fait", "Done 10/12", but not "Validé" */
export function saysFinished(cell: string): boolean {
  return saysNothingBut(SAYS_FINISHED, cell)
}

function saysNothingBut(pattern: RegExp, cell: string): boolean {
  if (saysNotDone(cell)) return false
  // "Posé" is done, "Pose" is still to come.
  const parts = comparable(cell.replace(/é(?=s?(?!\p{L}))/giu, 'ée'))
    .replace(/(?<=[a-z\d]\W*)\(.*?(?:\)|$)/g, '')
    .split(/[,;:&+/](?!\d)| [-–]| et | and |(?<=[a-z]{2})\. /)
    .map((part) => (besideDay(part) ?? part).replace(/^\W+|\W+$/g, ''))
  const isDone =
    parts.some((part) => pattern.test(part)) && parts.every((part) => pattern.test(part) || ASIDE.test(part))
  // "Essai concluant, réserve levée"
  return isDone || SAYS_FINISHED.test(parts.at(-1)!)
}

export function saysNotDone(cell: string): boolean {
  return NOT_DONE.test(comparable(cell).replace(NOTHING_WRONG, ''))
}

/** "Non conforme", "refusé le 12/03, à reprendre", but not "refusé le 12/03, repris le 15/03" */
export function saysRefused(cell: string): boolean {
  return REFUSED.test(comparable(cell).replace(NOTHING_WRONG, '')) && !saysFinished(cell.split(/[,;]/).at(-1)!)
}

/** "À revoir", "contestée", but not "à reprendre" or "non soldé": a line begins with these. */
export function saysSentBack(cell: string): boolean {
  return /\b(?:(?:refus|rejet|reject|contest)[a-z]*|a revoir)\b/.test(comparable(cell)) && saysRefused(cell)
}

/** What minutes write in place of a name where nobody has to do anything. */
export function isNoted(cell: string): boolean {
  return /^(?:noted?|(?:pour |for )?info(?:rmation)?)\W*$/i.test(cell)
}

/**
 * Whether the name of a sheet, or what stands above the headings, says that all lines are done: "POINTS SOLDÉS", "Levées 2026".
 * "OPR réalisées le 14/12/2026" tells when the visit was, and "Visite des travaux réalisés" what for.
 */
export function isOfDoneLines(title: string): boolean {
  const text = comparable(title)
  return (
    ENDS_DONE.test(text) &&
    !saysNotDone(title) &&
    (!OF_VISIT.test(text) || /\b(?:(?:reserve|point|snag|item)s?|(?:lev|sold|trait)ees|closes|cleared)\b/.test(text))
  )
}

const OF_VISIT = /\b(?:visites?|visits?|controles?|verifications?|inspections?|checks?|receptions?|handovers?|opr)\b/
