// Reads the status that somebody typed beside an action. Whatever is not plainly closed stays open.

import { comparable } from '../search/foldedLetters.ts'

const EXPLICITLY_OPEN = wholeWords(`
  a lever|reste a|a faire|a confirmer|a valider|a solder|a clore|en attente|attente de|awaiting|todo|to do|to confirm|
  en cours|in progress|ongoing|wip|ouvert|ouverte|ouverts|ouvertes|open|blocked|bloque|bloquee|bloques|bloquees|
  partiel|partiels|partielle|partielles|partiellement|partially|partial|pending|
  incomplet|incomplets|incomplete|incompletes|inacheve|inachevee|inachevees|unfinished|undone|unresolved|
  non traite|non traitee|not started|reporte|reportee|annule|annulee|annules`)

const CLOSED_FORM = anyOf(`
  solde|soldes|soldee|soldees|clos|close|closes|closed|clot|cloture|clotures|cloturee|cloturees|
  fait|faits|faite|faites|ferme|fermes|fermee|fermees|termine|termines|terminee|terminees|acheve|acheves|achevee|achevees|
  leve|leves|levee|levees|realise|realises|realisee|realisees|ok|done|completed|complete|finished|resolved|settled`)

const NEGATION = anyOf('non|pas|ne|n|nest|isnt|isn|arent|wasnt|not|never|jamais|sans|aucun|aucune')
const NEGATED_CLOSED = new RegExp(String.raw`\b${NEGATION}\b[^.;,]*\b${CLOSED_FORM}\b`)

/** "Soldé", "(ok)", "Fait le 12/03", "Closed out": nothing but the closed form, at most with its day. */
const CLOSED_EXACTLY = new RegExp(
  String.raw`^[^a-z0-9]*${CLOSED_FORM}(?:\s+(?:out|\d{1,2}/\d{1,2}(?:/\d{2,4})?|(?:le|on|the|au|depuis|since)\s+[^,;.]+))?[\s.,;:!?)\]]*$`,
)

export function rowStatus(cell: string): 'open' | 'closed' {
  return !isPlainlyOpen(cell) && CLOSED_EXACTLY.test(normalizeStatus(cell)) ? 'closed' : 'open'
}

/** Whether somebody wrote there how far an action has got, as people do beside actions alone. */
export function tellsState(cell: string): boolean {
  return isTick(cell) || /^(?:n|no|non)$/i.test(cell) || rowStatus(cell) === 'closed' || isPlainlyOpen(cell)
}

/** Whether a status says by itself that something is left to do, so that no other column can say otherwise. */
export function isPlainlyOpen(cell: string): boolean {
  const text = normalizeStatus(cell)
  return EXPLICITLY_OPEN.test(text) || NEGATED_CLOSED.test(text)
}

export function isTick(cell: string): boolean {
  return /^(?:x|v|o|oui|y|yes|vrai|true|[✓✔☑✅]\ufe0f?)$/i.test(cell)
}

export const normalizeStatus = comparable

function anyOf(words: string): string {
  return `(?:${words.replace(/\s*\n\s*/g, '')})`
}

function wholeWords(phrases: string): RegExp {
  return new RegExp(String.raw`\b${anyOf(phrases)}\b`)
}
