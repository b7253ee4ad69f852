import { isValidIsoDate } from '../core/dates.ts'
import { coverage, sentences } from '../core/search/search.ts'
import { normalize } from '../core/search/withoutAccents.ts'
import { refsIn } from '../core/search/findReferences.ts'
import { resolveWorkflow } from '../core/worksheets/questionKeywords.ts'
import type { Questions } from '../main/analyses/judges.ts'
import { asAnswer } from '../main/analyses/worksheets/worksheetSchema.ts'
import type { Call } from '../main/models/testing/calls.ts'

// A model of middling wit and good will, for tests: it answers each of our schemas from what it is shown, by key words.
// It finds a commitment in "nous livrerons les menuiseries le 24/07" or "A-012 est terminée", reads a meeting from lines
// such as "Paul Petit : je pose la porte pour le 24 juillet" or "A-012 : PV remis, soldé", and hands a draft back under the title "… (relu)".

/** Whatever the material is: the model finds its way in it as a real one does. */
type State = any

/** What a scan says, whichever it is. */
export const SCAN_TEXT =
  'BON DE LIVRAISON n° 4471\nMenuiseries Le Goff — cage C\n12 châssis livrés et contrôlés sur site, sans réserve.'

/** A script for the providers: `providers.script = scriptedModel`. Recordings are left to them. */
export function scriptedModel(call: Call): object | undefined {
  return call.service === 'chat' ? scriptedAnswer(nameOf(call), call.messages.at(-1)!.text) : undefined
}

/** A model server is not told the name of a schema. Every judgment is a "Jugement" to it. */
export function nameOf({ name, schema }: Call): string {
  const names = {
    commitments: 'Engagements',
    readable: 'Lecture',
    attendees: 'ExtractionCompteRendu',
    sections: 'FeuilleDeTravail',
  }
  return name ?? Object.entries(names).find(([member]) => member in schema.properties)?.[1] ?? 'Jugement'
}

/** What a judge, or a model that extracts or rewrites, was shown. */
export function materialOf({ messages }: Call): State {
  return JSON.parse(messages.at(-1)!.text)
}

/** The answer to a request, from the name of its schema and the text of its user message. */
export function scriptedAnswer(name: string, text: string): object {
  if (name === 'Lecture') return { readable: true, text: SCAN_TEXT, nature: 'bon de livraison', date: null }
  if (name === 'ExtractionCompteRendu') return meetingIn(text)
  const material: State = JSON.parse(text)
  if (name === 'Engagements') return { commitments: commitmentsIn(material) }
  if (name === 'FeuilleDeTravail') return asAnswer({ ...material.draft, title: `${material.draft.title} (relu)` })
  return verdictsOn(material.state, material.questions)
}

const PROMISE = /\w+(?:rons|rai|ront)\b|\b(?:sera|m engage|nous engageons|je (?:pose|livre|transmets|reprends)|will)\b/
const DONE = /\b(?:terminee?s?|achevee?s?|livree?s?|posee?s?|levee?s?|conformes?|recu|done|completed|delivered)\b/
const LACKING = /\b(?:manqu\w+|non|pas|partiel\w*|bloque\w*|absent\w*|attente|missing|not|blocked)\b/
const PENALTY = /penalit|penalt/

const says = (pattern: RegExp) => (text: string) => pattern.test(normalize(text))
const isDone = (text: string): boolean => says(DONE)(text) && !says(LACKING)(text) && !says(PROMISE)(text)

function commitmentsIn({ piece, register }: State): object[] {
  return sentences(piece.text).flatMap((sentence) => {
    const action = actionAbout(sentence, register)
    const deadline = says(PROMISE)(sentence) ? dayIn(sentence, piece.date) : null
    if (!deadline && !(action && isDone(sentence))) return []
    return {
      description: sentence.replace(/\s+/g, ' '),
      owner: action?.owner ?? piece.author?.replace(/\s*<.*/, '') ?? '',
      deadline,
      tradeCode: action?.trade ?? tradeOf(sentence),
      actionRef: action?.ref ?? null,
      disposition: !action ? 'new-action' : deadline ? 'postpone-deadline' : 'close-action',
      citation: sentence,
    }
  })
}

function meetingIn(message: string): object {
  const { today, language, openRegister: register, stakeholders: people, transcript }: State = JSON.parse(message)
  /** Whoever speaks under that first name, where only one does. */
  const known = (speaker: string | null): State => {
    const called = people.filter(({ contact }: State) => contact.split(' ')[0] === speaker)
    return called.length === 1 ? called[0] : undefined
  }
  const said = (transcript as string).split('\n').flatMap((line) => {
    const [, speaker = null, words = line] = /^([^:.]{2,40}?)\s*:\s+(.*)/.exec(line) ?? []
    return sentences(words).map((sentence) => ({ speaker, sentence }))
  })
  const about = (pattern: RegExp) => said.filter(({ sentence }) => says(pattern)(sentence))
  const next = about(/prochaine reunion|next meeting/)[0]
  const isItem = ({ sentence }: { sentence: string }) => says(PROMISE)(sentence) || refsIn(sentence).length > 0
  return {
    language,
    attendees: [...new Set(said.flatMap(({ speaker }) => speaker ?? []))].map((name) => {
      return { name: known(name)?.contact ?? name, role: null, company: known(name)?.company ?? null }
    }),
    decisions: about(/decid|retenu|valid|agreed/).map(({ sentence }) => ({ description: sentence, context: null })),
    actionItems: said
      .filter((line) => line !== next && isItem(line))
      .map(({ speaker, sentence }) => ({
        description: sentence,
        owner: known(speaker)?.company ?? speaker,
        deadline: dayIn(sentence, today),
        priority: null,
        trade: tradeOf(sentence),
        actionRef: actionAbout(sentence, register)?.ref ?? null,
      })),
    blockers: about(/bloqu|block/).map(({ speaker, sentence }) => {
      return { description: sentence, owner: speaker, severity: 'high' }
    }),
    nextMeeting: next ? { date: dayIn(next.sentence, today), location: null, agenda: null } : null,
    summary: said[0]?.sentence ?? null,
    defects: about(/reserve|fissure|defect/).map(({ sentence }) => {
      const location = /(?:cage|bâtiment|niveau|logement) \w+/i.exec(sentence)?.[0] ?? null
      return { description: sentence, location, trade: tradeOf(sentence), severity: 'medium' }
    }),
  }
}

/** What `opinion` leaves open, the scripted model answers. An option is chosen, and a statement held, almost surely. */
export function verdictsOn(
  state: State,
  questions: Questions,
  opinion: (key: string) => string | boolean | undefined = () => undefined,
): object {
  const verdicts = Object.entries(questions).map(([key, { type, instructions }]) => {
    const found = opinion(key) ?? opinionOn(state, key, instructions)
    return [key, type === 'noul' ? { probability: found ? 0.97 : 0.03 } : { choice: found || 'none', confidence: 0.97 }]
  })
  return Object.fromEntries(verdicts)
}

function opinionOn(state: State, key: string, instructions: string): string | boolean | null | undefined {
  const [, name = '', place] = /^(\D+?)_?(\d*)$/.exec(key)!
  const i = Number(place)
  const item = (state.decisions ?? state.items ?? state.pairs ?? state.defects)?.[i]
  const option = (letter: string, texts: string[], fits: (text: string) => boolean) => {
    const at = texts.findIndex(fits)
    return at < 0 ? null : `${letter}${at}`
  }
  switch (name) {
    case 'workflow':
      return resolveWorkflow(state.request)
    case 'kind':
      return KINDS.find(([, pattern]) => says(pattern)(state.first_lines))?.[0] ?? 'note'
    case 'about':
      return !says(/autre chantier|another site|newsletter/)(state.message.text)
    case 's':
      return isDone(state.cells[i]) ? 'done' : 'not_done'
    case 'c':
      if (state.contracts) return option('s', state.contracts[i].sentences, says(PENALTY))
      return coverage(state.question, state.candidates[i].excerpt) >= 2
    case 'action':
      return actionAbout(state.question, state.open_actions)?.ref
    case 'carried':
    case 'attach':
      return actionAbout(item.description, state.open_actions)?.ref
    case 'pending':
      return says(/a confirmer|sous reserve|to be confirmed/)(item.description)
    case 'trade':
      return tradeOf(item.description) ?? 'OPC'
    case 'passage':
      return option('p', state.contract.passages.map(textOf), says(PENALTY))
    case 'says':
      return item.piece.sentences.some(instructions.includes('missing') ? says(LACKING) : isDone)
    case 'sent':
      return option('s', item.piece.sentences, says(LACKING)) ?? option('s', item.piece.sentences, isDone)
    case 'd':
      return option('c0s', state.contracts[0].sentences, (clause) => coverage(item.description, clause) >= 2)
    case 'schedule':
      return state.open_actions.find(({ description }: State) => says(/planning|schedule/)(description))?.ref
    case 'penalties':
      return says(PENALTY)(state.last_report_summary)
    case 'p':
      return 'supports'
    case 'k':
      return option('s', item.sentences, (sentence) => coverage(item.claim, sentence) >= 3)
    default:
      // Whether a piece states what was extracted from it, and whether a decision is work to do.
      return true
  }
}

const textOf = ({ text }: { text: string }): string => text

const KINDS: [string, RegExp][] = [
  ['doe', /bon de livraison|bordereau|recolement/],
  ['pv', /proces-verbal|essais/],
  ['contract', /cctp|ccap|avenant|devis/],
  ['report', /compte-rendu|compte rendu/],
  ['schedule', /planning|phasage/],
  ['plan', /echelle|coupe|calepinage/],
]

const TRADE_WORDS: [string, RegExp][] = [
  ['MEX', /menuiser|chassis|fenetre|window/],
  ['SER', /garde-corps|serrur/],
  ['ELEC', /electri|tableau|cable/],
  ['CVC', /gaine|ventil|plomb|chauff/],
  ['PEI', /peint|paint/],
  ['GO', /beton|dalle|voile|fissure/],
]

function tradeOf(text: string): string | null {
  return TRADE_WORDS.find(([, pattern]) => says(pattern)(text))?.[0] ?? null
}

/** The action that a text names, else the one that shares most of its words, if that is two or more. */
function actionAbout(text: string, actions: State[]): State {
  const [named] = refsIn(text)
  if (named) return actions.find(({ ref }) => ref === named)
  const shared = actions.map(({ description }) => coverage(description, text))
  const most = Math.max(2, ...shared)
  return actions[shared.indexOf(most)]
}

const MONTHS = [/janv|janu/, /fevr|febr/, /mars|march/, /avril|april/, /mai\b|may/, /juin|june/, /juil|july/]
  .concat([/aout|aug/, /sept/, /oct/, /nov/, /dec/])
  .map(({ source }) => new RegExp(`\\b(\\d{1,2})(?:er|st|nd|rd|th)? (?:${source})`))

/** "24/07/2026", "24/07", "24 juillet" or "on the 24th": the first such day from the given one on. */
function dayIn(sentence: string, from: string): string | null {
  const folded = normalize(sentence)
  const named = MONTHS.findIndex((pattern) => pattern.test(folded))
  const [, day, month = named + 1, year] =
    /(\d{1,2})\/(\d{1,2})(?:\/(\d{4}))?/.exec(sentence) ??
    MONTHS[named]?.exec(folded) ??
    /\b(?:le|the) (\d{1,2})(?:er|st|nd|rd|th)?\b/.exec(folded) ??
    []
  if (!day) return null
  const years = year ? [year] : [0, 1].map((more) => Number(from.slice(0, 4)) + more)
  const months = month ? [month] : MONTHS.map((_, at) => at + 1)
  const days = years.flatMap((y) => months.map((m) => `${y}-${String(m).padStart(2, '0')}-${day.padStart(2, '0')}`))
  return days.find((iso) => isValidIsoDate(iso) && (year || iso >= from)) ?? null
}
