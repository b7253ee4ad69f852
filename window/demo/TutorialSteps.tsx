/*
 * Guides the learner through the example with four numbered steps, one hint, and buttons for the
 * transcript, the sound and the film. The draft decides what is shown: stepOf turns it into the
 * current step, and hintOf picks the sentence that belongs to it. Local state holds just the
 * transcript that was opened and whether the film is unfolded. The list of steps is exported
 * because it is also drawn where no step is current yet.
 */
import { CirclePlay, FileText, Volume2 } from 'lucide-react'
import { useState } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { TUTORIAL_PEOPLE } from '../../core/demo/tutorialMeeting.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { useDesk } from '../store/state.ts'
import { type Example, listen, openTranscript, stepOf } from './tutorialProgress.ts'
import { FilmPanel } from './FilmPanel.tsx'
import type { Runner } from './runner.ts'
import { TutorialTranscript } from './TutorialTranscript.tsx'
import './TutorialSteps.css'

interface TutorialStepsProps {
  example: Example
  draft: ReportDraft | null
  runner: Runner
  hidden: boolean
}

/** Where the learner stands, what to do next, and the meeting to read, to hear or to watch. */
export function TutorialSteps({ example, draft, runner: { busy, run }, hidden }: TutorialStepsProps) {
  const t = useText()
  const frozen = useDesk((state) => state.frozen !== null)
  // The count of readings is the key of the transcript element. Reading the same text twice would
  // otherwise change no prop, and a transcript the reader had folded would stay folded; going from
  // 1 to 2 mounts it afresh.
  const [transcript, setTranscript] = useState({ text: '', readings: 0 })
  const [film, setFilm] = useState(false)
  const step = stepOf(draft)

  async function read(): Promise<void> {
    const text = await openTranscript(example)
    // An empty answer leaves the transcript as it was. The updater takes the count from the latest
    // state, since the await lies between the click and this line.
    if (text) setTranscript(({ readings }) => ({ text, readings: readings + 1 }))
  }

  // This return must stay below the hooks, which React needs in the same order on each render.
  if (hidden) return null
  return (
    <section className="tutorial-guide" aria-label={t('tutorial.help')}>
      <FourSteps current={draft?.tutorial?.pdfOpened ? STEPS.length : step} />
      <p className="tutorial-hint" aria-live="polite">
        {typeset(hintOf(draft, t))}
      </p>
      <div className="tutorial-buttons">
        <Button
          kind={step === 0 ? 'main' : 'ordinary'}
          icon={FileText}
          disabled={busy || frozen}
          onClick={() => run(read)}
        >
          {t('tutorial.source')}
        </Button>
        <Button icon={Volume2} disabled={busy} onClick={() => run(() => listen(example))}>
          {t('tutorial.listen')}
        </Button>
        <Button icon={CirclePlay} aria-expanded={film} onClick={() => setFilm(!film)}>
          {t('tutorial.video')}
        </Button>
      </div>
      {/* Each reading unfolds it anew. */}
      {transcript.text && <TutorialTranscript key={transcript.readings} text={transcript.text} lang="fr" open />}
      {film && <FilmPanel film={step === 0 ? 'dossier' : 'report'} />}
    </section>
  )
}

const STEPS = [0, 1, 2, 3] as const

/** The four steps side by side. Those before the current one are done; without one, none has begun. */
export function FourSteps({ current }: { current: number | null }) {
  const t = useText()
  return (
    <ol className="tutorial-steps">
      {STEPS.map((step) => {
        // With current 2, steps 0 and 1 are ticked and step 2 shows 03. With current 4, which the
        // guide passes once the PDF was opened, all four are ticked and none is marked as current.
        const done = current !== null && step < current
        return (
          <li key={step} className={done ? 'done' : undefined} aria-current={step === current ? 'step' : undefined}>
            <span>{done ? '✓' : `0${step + 1}`}</span>
            {t(`tutorial.steps.${step}`)}
          </li>
        )
      })}
    </ol>
  )
}

/**
 * There is no default case, so a new step in stepOf needs its own hint here.
 */
function hintOf(draft: ReportDraft | null, t: Translate): string {
  switch (stepOf(draft)) {
    case 0:
      return t('tutorial.sourceHint')
    case 1:
      return t(draft?.source ? 'tutorial.generateHint' : 'tutorial.chooseHint')
    case 2:
      if (!draft?.tutorial?.prepared) return t('tutorial.reviewGenerated')
      return t('tutorial.reviewHint', { name: TUTORIAL_PEOPLE.electrician })
    case 3:
      return t('tutorial.pdfHint')
  }
}
