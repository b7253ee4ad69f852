/*
 * Offers the example's PDF and, once that has been opened, the step to a site of the user's own.
 * The draft's `pdfOpened` governs both: it takes the emphasis off the PDF button and brings in the
 * closing part. Both buttons are locked while the runner is busy.
 */
import { FileText, FolderOpen } from 'lucide-react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { type Example, openPdf } from './tutorialProgress.ts'
import type { Runner } from './runner.ts'
import { bringIntoView } from './scrolling.ts'
import './TutorialEnd.css'

interface TutorialEndProps {
  example: Example
  draft: ReportDraft
  /** The path of the example's PDF. */
  pdf: string
  runner: Runner
  onOwn: () => void
}

/** The example's PDF, and the way on to a site of one's own. */
export function TutorialEnd({ example, draft, pdf, runner: { busy, run }, onOwn }: TutorialEndProps) {
  const t = useText()
  // Taken from the draft and not kept as local state, so a draft that already has the mark shows
  // the closing part at once. A draft without a tutorial record counts as not opened.
  const opened = draft.tutorial?.pdfOpened
  return (
    <section ref={bringIntoView} className="panel tutorial-pdf">
      <Button
        kind={opened ? 'ordinary' : 'main'}
        icon={FileText}
        disabled={busy}
        onClick={() => run(() => openPdf(example, draft.id, pdf))}
      >
        {t('tutorial.openPdf')}
      </Button>
      {opened && (
        <>
          <h2 className="section-title">{typeset(t('tutorial.done'))}</h2>
          <p className="panel-text">{typeset(t('tutorial.next'))}</p>
          <Button ref={bringIntoView} kind="main" icon={FolderOpen} disabled={busy} onClick={onOwn}>
            {t('tutorial.own')}
          </Button>
        </>
      )}
    </section>
  )
}
