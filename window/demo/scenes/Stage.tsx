/*
 * Chooses the scene for a view and turns its end into store writes. The agent and page-reading
 * scenes end in a worksheet, which is built from the state at that moment, added to the store and
 * then announced to the parent by its id. The pilot and report scenes get no worksheet and are
 * given a way to close instead.
 */
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { addOcr, type OcrSample } from '../../store/demo/demoArrivals.ts'
import { t } from '../../store/interfaceLanguage.ts'
import { getState } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { addWorksheet } from '../../store/worksheets/askQuestion.ts'
import type { SceneView } from '../../views/dossier/dossierNavigation.ts'
import { AgentRun } from './AgentRun.tsx'
import { OcrPanel } from './OcrPanel.tsx'
import { OCR_SAMPLES } from './ocrSamples.ts'
import { PilotPanel } from './PilotPanel.tsx'
import { ReportMachine } from './ReportMachine.tsx'
import { agentWorksheet, type DemoBuilderContext, ocrWorksheet } from './sceneWorksheets.ts'
import './Stage.css'

interface StageProps {
  view: SceneView
  /** The worksheet that the scene ended in. */
  worksheet: Worksheet | null
  /** It has just been added to the site, and is to be shown below the scene. */
  onWorksheet: (id: string) => void
  onClose: () => void
}

/** Plays one scene of the demonstration. Nothing is written before its end. */
export function Stage({ view, worksheet, onWorksheet, onClose }: StageProps) {
  function handOver(written: Worksheet): void {
    addWorksheet(written)
    // Announced after it is added, because the parent receives just the id and has to find the
    // worksheet in the store.
    onWorksheet(written.id)
  }

  function onOcrDone(sample: OcrSample): void {
    const piece = addOcr(sample)
    // When no piece comes back there is nothing to cite, so neither a worksheet nor a notice
    // follows.
    if (!piece) return
    // The context is read after the piece has been added, not when the scene began, so it takes in
    // what the user did while the page was being read.
    handOver(ocrWorksheet(builderContext(), piece, sample))
    const counts = { rows: sample.rows.length, commitments: sample.commitments.length }
    toast(t('dossier.view.pieceRead', { ref: piece.ref }), t('store.journal.ocrDetail', counts), 'ok')
  }

  switch (view.type) {
    case 'agent':
      return <AgentRun worksheet={worksheet} onReady={() => handOver(agentWorksheet(builderContext()))} />
    case 'ocr':
      return <OcrPanel sample={OCR_SAMPLES[view.sample]} done={worksheet !== null} onDone={onOcrDone} />
    case 'pilot':
      return <PilotPanel onClose={onClose} />
    case 'report':
      return <ReportMachine onClose={onClose} />
  }
}

/**
 * Gathers what the worksheet builders need, so that they take plain data and can be tested without
 * the store.
 */
function builderContext(): DemoBuilderContext {
  const { site, today, actions, worksheets, reminded } = getState()
  return { siteId: site.id, today, actions, worksheetCount: worksheets.length, reminded: new Set(reminded) }
}
