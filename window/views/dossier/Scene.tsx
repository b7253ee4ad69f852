/*
 * Holds the place of a demonstration scene: a title chosen from the kind of view, a sentence and a
 * button that closes it.
 */
import { Button } from '../../look/Button.tsx'
import { Empty, SectionHead } from '../../look/Page.tsx'
import { useText } from '../../store/language.ts'
import type { WorkbenchView } from './workbench.ts'

type SceneView = Extract<WorkbenchView, { type: 'agent' | 'ocr' | 'pilot' | 'report' }>

/**
 * This list and the one in SceneView have to name the same types: TypeScript trusts the guard's
 * answer and does not compare them.
 */
export function isScene(view: WorkbenchView): view is SceneView {
  return view.type === 'agent' || view.type === 'ocr' || view.type === 'pilot' || view.type === 'report'
}

/** The place of the demonstration's scenes. */
export function Scene({ view, onClose }: { view: SceneView; onClose: () => void }) {
  const t = useText()
  // The title drops a closing parenthesis and its space: 'Pilot (P)' would become 'Pilot'.
  return (
    <div className="table-pane">
      {/* Without its keys. */}
      <SectionHead title={t(nameOf(view)).replace(/ \(.*\)$/, '')} ink />
      <Empty sentence={t('shell.later')}>
        <p className="scene-close">
          <Button onClick={onClose}>{t('common.close')}</Button>
        </p>
      </Empty>
    </div>
  )
}

/**
 * No default is needed while each type has its case. An ocr view is told apart by its sample, and
 * any but 'note' counts as a slip.
 */
function nameOf(view: SceneView) {
  switch (view.type) {
    case 'agent':
      return 'shell.palette.beatAgent'
    case 'ocr':
      return view.sample === 'note' ? 'shell.palette.beatOcrNote' : 'shell.palette.beatOcrSlip'
    case 'pilot':
      return 'shell.palette.beatPilot'
    case 'report':
      return 'shell.palette.beatReport'
  }
}
