/*
 * Turns the text typed in the palette into titled groups of items to pick. A text below SHORTEST
 * gets the fixed questions, the screens and the first worksheets; a longer one is searched for in
 * the pieces, the register and the worksheets. Both branches list their groups in a fixed order
 * and may leave some empty, which paletteGroups then drops. Nothing is kept between calls: the
 * records come in with `site`, the wording with `t`.
 */
import type { ActionView, Piece } from '../../../core/siteRecords.ts'
import { refsIn } from '../../../core/search/findReferences.ts'
import { scored, type SearchHit, searchPieces, terms } from '../../../core/search/search.ts'
import { normalize } from '../../../core/search/withoutAccents.ts'
import type { WorkflowId, Worksheet } from '../../../core/worksheetRecords.ts'
import { WORKFLOW_CHIPS } from '../../../core/worksheets/quickQuestions.ts'
import type { TextKey, Translate } from '../../../locales/text.ts'
import type { DemoScene, ViewId } from '../screenRequests.ts'

/**
 * The order here is the order on screen. The compiler checks that each id and text key exists, but
 * not that every DemoScene is listed.
 */
const BEATS = [
  { id: 'field', label: 'shell.palette.beatField' },
  { id: 'ocr-note', label: 'shell.palette.beatOcrNote' },
  { id: 'ocr-slip', label: 'shell.palette.beatOcrSlip' },
  { id: 'email', label: 'shell.palette.beatEmail' },
  { id: 'pilot', label: 'shell.palette.beatPilot' },
  { id: 'agent', label: 'shell.palette.beatAgent' },
  { id: 'report', label: 'shell.palette.beatReport' },
] as const satisfies { id: DemoScene; label: TextKey }[]

/**
 * Not every ViewId is offered: `dossier` and `tutorial` are left out, and the compiler does not
 * ask for them.
 */
const PALETTE_VIEWS = [
  { id: 'register', label: 'shell.palette.viewRegister' },
  { id: 'reports', label: 'shell.palette.viewReports' },
  { id: 'inbox', label: 'shell.palette.viewInbox' },
  { id: 'journal', label: 'shell.palette.viewJournal' },
  { id: 'settings', label: 'shell.palette.viewSettings' },
  { id: 'literacy', label: 'shell.palette.viewLiteracy' },
] as const satisfies { id: ViewId; label: TextKey }[]

export type PaletteItem =
  | { kind: 'ask'; question: string }
  | { kind: 'workflow'; workflow: WorkflowId; label: string; question: string }
  | { kind: 'beat'; id: DemoScene; label: string }
  | { kind: 'view'; id: ViewId; label: string }
  | { kind: 'piece'; hit: SearchHit }
  | { kind: 'action'; action: ActionView }
  | { kind: 'worksheet'; worksheet: Worksheet }

interface PaletteGroup {
  title: string
  items: PaletteItem[]
}

interface Searched {
  demo: boolean
  pieces: readonly Piece[]
  register: readonly ActionView[]
  /**
   * Nothing here sorts them: the first three are offered as the recent ones, so the caller's order
   * decides.
   */
  worksheets: readonly Worksheet[]
}

/** A shorter text is no question yet. */
export const SHORTEST = 2

/** What the search window offers for a typed text; groups without items are left out. */
export function paletteGroups(text: string, site: Searched, t: Translate): PaletteGroup[] {
  // The length counts the text as it comes, blanks included: 'm' leads to `doors`, 'le' to
  // `found`.
  return (text.length < SHORTEST ? doors(site, t) : found(text, site, t)).filter(({ items }) => items.length > 0)
}

function doors({ demo, worksheets }: Searched, t: Translate): PaletteGroup[] {
  return [
    {
      title: t('shell.palette.groupAsk'),
      items: WORKFLOW_CHIPS.map(({ id }) => ({
        kind: 'workflow',
        workflow: id,
        label: t(`dossier.ask.workflowLabel.${id}`),
        question: t(`dossier.ask.workflowQuestion.${id}`),
      })),
    },
    { title: t('shell.palette.groupDemo'), items: demo ? beats(t) : [] },
    {
      title: t('shell.palette.groupGoTo'),
      items: PALETTE_VIEWS.map(({ id, label }) => ({ kind: 'view', id, label: t(label) })),
    },
    { title: t('shell.palette.groupRecentWorksheets'), items: worksheets.slice(0, 3).map(worksheetItem) },
  ]
}

/**
 * The first group holds the typed text itself as a question, so it survives the filter in
 * paletteGroups even when no record matches.
 */
function found(text: string, { demo, pieces, register, worksheets }: Searched, t: Translate): PaletteGroup[] {
  const wanted = terms(text)
  // Titles and bodies are normalized before they are compared with the terms, and the two are
  // passed apart so that `scored` can tell them from each other.
  const score = (title: string, body: string): number => scored(wanted, normalize(title), normalize(body))
  // The words of "A-127" are cut so short that they would find A-121 as well.
  const named = refsIn(
    text,
    register.map(({ ref }) => ref),
  )
  // A named action gets Infinity, which passes the filter even if its words score nothing and puts
  // it before every finite score. Two named actions would give Infinity - Infinity, which is NaN,
  // so the sort returns 0 for equal points; being stable, it then keeps their order in the
  // register.
  const actions = register
    .map((action) => {
      const points = score(action.ref, `${action.description} ${action.owner} ${action.tradeCode}`)
      return { action, points: named.includes(action.ref) ? Infinity : points }
    })
    .filter(({ points }) => points > 0)
    .sort((a, b) => (a.points === b.points ? 0 : b.points - a.points))
  // Pieces keep the order of searchPieces and actions that of their points. Worksheets are only
  // filtered, so the first three that match are taken, not the best three.
  return [
    { title: t('shell.palette.groupAskQuillbeam'), items: [{ kind: 'ask', question: text }] },
    {
      title: t('shell.palette.groupPieces'),
      items: searchPieces(pieces, text)
        .slice(0, 6)
        .map((hit) => ({ kind: 'piece', hit })),
    },
    {
      title: t('shell.palette.groupRegister'),
      items: actions.slice(0, 4).map(({ action }) => ({ kind: 'action', action })),
    },
    {
      title: t('shell.palette.groupWorksheets'),
      items: worksheets
        .filter(({ title, question }) => score(title, question) > 0)
        .slice(0, 3)
        .map(worksheetItem),
    },
    {
      title: t('shell.palette.groupDemo'),
      items: demo ? beats(t).filter(({ id, label }) => score(label, id) > 0) : [],
    },
  ]
}

/**
 * The literal `kind` makes the results fit PaletteItem, while `id` and `label` stay readable for
 * the filter in `found`.
 */
function beats(t: Translate) {
  return BEATS.map(({ id, label }) => ({ kind: 'beat', id, label: t(label) }) as const)
}

function worksheetItem(worksheet: Worksheet): PaletteItem {
  return { kind: 'worksheet', worksheet }
}
