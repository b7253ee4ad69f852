import type { WorkflowId, Worksheet } from '../../../core/worksheetRecords.ts'
import type { Beat } from '../../shell/screenRequests.ts'

/** Puts a question to the dossier. */
export type OnAsk = (question: string, workflow?: WorkflowId) => void

/** What stands in the centre. */
export type WorkbenchView =
  | { type: 'home' }
  | { type: 'reading'; worksheet: Worksheet }
  | WorksheetPlace
  | { type: 'piece'; id: string }
  | { type: 'sheet' }
  | SceneView

/** A scene of the demonstration. `take` is the number of the request that began it. */
export type SceneView = { take: number } & (
  | { type: 'agent'; worksheetId: string | null }
  | { type: 'ocr'; sample: 'note' | 'slip'; worksheetId: string | null }
  | { type: 'pilot' }
  | { type: 'report' }
)

interface WorksheetPlace {
  type: 'worksheet'
  id: string
  /** It has just been written, and arrives part by part. */
  fresh?: boolean
}

/** Where the user is, and the worksheet that a piece was opened from. */
export interface Place {
  view: WorkbenchView
  back: WorksheetPlace | null
}

export const HOME: Place = { view: { type: 'home' }, back: null }

/** The worksheet in the centre, by its id. */
export function worksheetIn(view: WorkbenchView): string | null {
  if (view.type === 'worksheet') return view.id
  if (view.type === 'reading') return view.worksheet.id
  return view.type === 'agent' || view.type === 'ocr' ? view.worksheetId : null
}

export function isScene(view: WorkbenchView): view is SceneView {
  return 'take' in view
}

/** A scene that is asked for while it shows goes on; once it has ended in its worksheet, it begins again. */
function toScene(place: Place, scene: SceneView): Place {
  const { view, back } = place
  const nameOf = (shown: WorkbenchView) => (shown.type === 'ocr' ? shown.sample : shown.type)
  return nameOf(view) === nameOf(scene) && !worksheetIn(view) ? place : { view: scene, back }
}

/** Where a request from outside the dossier leads. */
export function toBeat(place: Place, request: Exclude<Beat, { id: 'ask' }>): Place {
  const { back } = place
  const take = request.n
  switch (request.id) {
    case 'reset':
      return HOME
    case 'piece':
      return { view: { type: 'piece', id: request.pieceId }, back }
    case 'worksheet':
      return { view: { type: 'worksheet', id: request.worksheetId }, back }
    case 'ocr-note':
      return toScene(place, { type: 'ocr', sample: 'note', worksheetId: null, take })
    case 'ocr-slip':
      return toScene(place, { type: 'ocr', sample: 'slip', worksheetId: null, take })
    case 'agent':
      return toScene(place, { type: 'agent', worksheetId: null, take })
    case 'pilot':
    case 'report':
      return toScene(place, { type: request.id, take })
  }
}

/** The scene has ended in this worksheet. */
export function withWorksheet(place: Place, worksheetId: string): Place {
  return 'worksheetId' in place.view ? { ...place, view: { ...place.view, worksheetId } } : place
}

export function toPiece({ view }: Place, id: string): Place {
  return { view: { type: 'piece', id }, back: view.type === 'worksheet' ? { type: 'worksheet', id: view.id } : null }
}

/** One step back: from a piece to the worksheet that led to it, from anywhere else to the home. */
export function stepBack({ view, back }: Place): Place {
  return view.type === 'piece' && back ? { view: back, back: null } : HOME
}

/** Whether the user wants nothing to move. */
export function REDUCED(): boolean {
  return typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches
}
