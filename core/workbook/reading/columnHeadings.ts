// What the columns of a list are called, in French and English.

import { comparable } from '../../search/withoutAccents.ts'
import { placeIn } from '../../register/actionPlace.ts'
import { DONE } from './doneWords.ts'

const PLANNED =
  'prev(?:ue?|isionnelle)|promised|souhaitee?|attendue?|cible|planned|target|forecast|expected|req(?:uired|.?d)|needed'
/** It tells the day on which works did end from the planned one. */
const ACTUAL = 'reel(?:le)?|effecti(?:f|ve)'
/** The day on which something gets done: a deadline, where the list has no other. */
const COMPLETION = '(?:date (?:de |d.))?(?:realisation|execution)|completion'
/** They come before the work: "Devis signé", "Order received". */
const PAPERS =
  '(?:devis|plan|bc|commande|contrat|avenant|offre|echantillon|photo|quote|quotation|order|drawing|sample)s?'
const TO_DO = 'a [a-z]+(?:er|ir|re)'
const NUMBER_OF = '(?:n[°º] ?(?:de |du |d.)?)?'

/** The words that name a column. Where several begin at the same place of a heading, the upper one has it. */
const WORDS = {
  state: `
    ^.*(?:%|status)|^point (?:au|du)|^rag$|stat(?:ut)?|^st$|etat|state|position|outcome|verdict|avancement|avancee|avct|progress|
    progression|resultat|result|refusee?|rejetee?|rejected|pass ?/ ?fail|p ?/ ?f|
    ou (?:[a-z]+ )?en (?:est|sommes)|where (?:are )?(?:we|it|things)|so far|
    ^reception$|^(?:cr|pv|reunion|meeting|mtg) ?\\d+$|
    (?:o|open|ouverte?) ?/ ?(?:c|closed|clos|f|fermee?)`,
  period: `^.*(?:debut|demarrage|start|duree|duration|(?:fin|(?<!actual )finish)(?!.* (?:${ACTUAL}))|predecesseur)`,
  deadline: `
    ^.* (?:pour|avant|attendue?) le$|
    ech(?:eance)?|delai|^.*limite|au plus tard|butt?oir|quand|p(?:ou)?r (?:le|quand)|avant le|${TO_DO} (?:pour|avant|le|avant le)$|
    deadline|(?:nouvelle |new )?(?:date )?(?:reportee?|recalee?|decalee?|revisee?|repoussee?|revised|extended|rescheduled)|
    report (?:au|le)$|(?:postponed|moved) to$|(?:latest|nouvelle|new) date|date initiale|
    agreed$|(?:by )?when(?! (?:${DONE}))|(?:[a-z]+ )?(?:due|(?:required|needed|complete) by)|
    (?:${PLANNED})(?!.* (?:action|measure|work)s?$)`,
  planned: `(?:${DONE}|${COMPLETION})(?=.* (?:${PLANNED}|avant))`,
  completion: COMPLETION,
  who: `
    (?:lot ?/ ?)?entreprise|ent|societe|ste|responsable|resp|pilote|intervenant|titulaire|porteur|acteur|
    attribue|affecte|affectation|assigne|(?:attribue|affecte|assigne)e a|assignee$|prestataire|executant|${TO_DO} par|
    (?:realise|fourni)e? par|provided by|(?:response|answer) from|reponse de|
    (?:suivi|traite)e? par|(?:decision|owed) by|a voir avec|reprise? par|subbie|sub|waiting on|artisan|supplier|fournisseur|
    destinataire|decideur|(?<!ce )qui(?! a )|sous.traitant|
    (?:sub|trade )?contractor|company|firm|responsib[a-z]+|assigned|(?:[a-z]+ )?owner|lead(?! time)|who(?! (?:[a-z]+ed|rang|saw|said)$)|
    (?:action )?by whom|action (?:par|by|on|with)$|^(?:par|by|pour|for|to|from)$`,
  end: `
    (?<!(?:pas|non|not|${PAPERS}) )(?:(?:(?:reserve|point|action|item|task|job|probleme|problem|issue|snag|defect)s? )?${DONE}|sorted|
    (?:travaux|works?) (?:termine|fini|complete)|rec.d|corrigee?|reparee?|refaite?|repris|remis|remise le|
    debloquee?|made good|sign.?off|close.?out|visa|avis(?= (?:moe|archi))|quitus|vue?(?! le$)|validation|verifiee?|verified|controlee?|
    (?<!last )checked|accept(?:ee?|ed|ance))(?!.* (?:par|by)$)|
    ^(?:date|fin)(?: de)?(?: fin)? (?:${ACTUAL})|^actual(?: date)?$|actual (?:completion|finish|end)`,
  trade: `${NUMBER_OF}lot|trade|corps (?:d.etat|de metier)|package|discipline`,
  place: `
    ^(?:ou|${NUMBER_OF}(?:lieu|endroit|loc|localisation|ch|chbre|emplacement|locaux|piece(?! (?:a |demand|attend))|palier|niv|bat|facade|rue|axe)|
    where|location|room|plot|space|grid ?line|elevation)`,
  number: 'n[°º]?|no|num|numero|reference|(?:[a-z]+ )?(?:id|ref|no|number)$|#',
  defect:
    'reserve|desordre|defaut|malfacon|anomalie|non.?conformite|defect|snag|snagging|punch|damage|degat|degradation',
  task: `
    suite a donner|action(?! (?:taken|menee|realisee))|tache|task|mesure|measure|prescription|${TO_DO}|outstanding|to.?do|to (?:get|be) done|
    (?:document|piece)s? (?:attendue?|demandee?|expected|required)`,
  subject: `
    desc(?:ription)?|libelle|desig(?:nation)?|intitule|titre|objet|sujet|point|quoi|demande|probleme|problem|complaint|plainte|constat|travaux|
    activite|decision|checks?$|title|subject|item|what|issue|work|
    job|minute|discussion|activity|question|query|travail|retouche|request|repair`,
  remark: 'remarque|rem|rmq|rq|obs(?:ervation)?|remark|rmk',
  note: '^relance(?=s?$)|reponse|response|answer|says|commentaire|comment|note|suite|update|latest',
}
export type Field = keyof typeof WORDS

/** What other lists are about: money, goods, plans, who was there. */
const OTHER_SUBJECTS = `
  montant|prix|cout|facture|marche|debit|credit|ht|ttc|price|value|amount|cost|invoice|budget|
  quantite|qte|quantity|qty|commandee?|livree?|livraison|order(?:ed)?|delivery|
  indice|presente?|emargement|effectif|heure|hour`
/** What else stands in the headings of lists of all kinds. */
const BESIDE = `
  date|jour|nom|d|l|la|le|de|du|et|en|a|au|par|pour|the|of|on|by|to|and|nouvelle|initiale?|concernee?|
  telephone|phone|mobile|e.?mail|courriel|contact|adresse|address|document|drawing|submittal|rev(?:ision)?`

/** What says that something is still to be done or to be given. */
const OPEN = 'next step|missing|manquante?|restante?|remaining|needed|required|attendue?|awaited|pending|en attente'

/** Who saw, asked for, wrote or checked something doesn't have to do it. Nor do urgencies and kinds. */
const BESIDE_THE_POINT = new RegExp(
  String.raw`(?:[eiu]|is|it|ed|en)(?<!en charge) (?:par|by)$|\b(?:auteur|author|emetteur|redacteur|demandeur|requester|` +
    String.raw`origin|source|control|verif|check|inspect|temoin|witness|copie|signature|client|acquereur|occupant|` +
    String.raw`locataire|tenant|buyer|priorit|urgen|gravit|severity|critic|type|categor)`,
)

function wholeWords(words: string, flags?: string): RegExp {
  return new RegExp(String.raw`(?<![a-z\d])(?:${words.replace(/\s*\n\s*/g, '')})(?:e?s)?(?![a-z\d])`, flags)
}
const NAMES = Object.entries(WORDS).map(([field, words]) => [field as Field, wholeWords(words)] as const)
const DEFECTS = wholeWords(WORDS.defect)
const ACTIONS = wholeWords(`${WORDS.defect}|${WORDS.task}|${WORDS.remark}|jobs|${OPEN}`)
const OF_OTHERS = wholeWords(OTHER_SUBJECTS)
const ANY = wholeWords([...Object.values(WORDS), OTHER_SUBJECTS, BESIDE].join('|'), 'g')

/** A heading as it is looked into: on one line, without accents, capitals and what stands in brackets. */
export function plainHeading(cell: string): string {
  const words = cell.slice(0, 150).replace(/\((?!%).*?(?:\)|$)|[.:?\s]+$/gs, '')
  return comparable(words).replace(/[\s_]+/g, ' ')
}

/** A heading names what its first known word says: "Responsable de l’action" an owner, "Action à mener" a task. */
export function fieldOf(heading: string): Field | undefined {
  let found: Field | undefined
  let first = Infinity
  for (const [field, words] of NAMES) {
    const at = heading.search(words)
    if (at >= 0 && at < first) [found, first] = [field, at]
  }
  return found ?? (isPlaceNoun(heading) ? 'place' : undefined)
}

/** "Logement", "Étage": what is numbered where people name a place. */
function isPlaceNoun(heading: string): boolean {
  return placeIn(`${heading} 1`) === `${heading} 1`
}

/** Whether the name of a list says that it is one of defects: "Liste des réserves". */
export function isAboutDefects(name: string): boolean {
  return DEFECTS.test(plainHeading(name))
}

/** Whether a list is one of defects, by what it is called and its headings. What is written down on a visit is, too. */
export function areDefects(names: readonly string[], headings: readonly string[]): boolean {
  return [...names, ...headings].some(isAboutDefects) || names.some((name) => /\bvisite?\b/i.test(name))
}

/** Whether the name of a list says that it is one of actions: "Liste des réserves", "Reste à faire". */
export function isAboutActions(name: string): boolean {
  return ACTIONS.test(plainHeading(name))
}

export function isOfAnotherList(heading: string): boolean {
  return OF_OTHERS.test(heading)
}

/** "Document", "Pièce" */
export function isPaper(heading: string): boolean {
  return /^(?:documents?|pieces?)\b/.test(heading)
}

/** Whether a heading tells whose word something was, or of which kind it is, rather than who does it or where. */
export function isBesideThePoint(heading: string): boolean {
  return BESIDE_THE_POINT.test(heading)
}

const ANSWER = new RegExp(
  `^(?:(?:reste|still|pas|not|non) )?(?:${TO_DO}|to.?do|en cours|in progress|en attente|pending|urgente?s?|prioritaires?|${DONE})$`,
)

/** "OK" and "À faire" are as often written under headings as in them. */
export function isAnswer(heading: string): boolean {
  return ANSWER.test(heading)
}

/** Made of the words of headings alone, which "Entreprise Martin" and "Délai à confirmer" are not. */
export function isBare(heading: string): boolean {
  return /[a-z#]/.test(heading) && (!/[a-z\d]/.test(heading.replace(ANY, '')) || isPlaceNoun(heading))
}
