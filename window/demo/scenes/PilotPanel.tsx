/*
 * Plays the scripted visit to a client's website beside a list of its steps. It waits for the
 * user's consent; then the cues change one stage object, from which the hint, the list and the
 * drawn browser all take their state. When the last step is over, keepRecord leaves a journal
 * entry, a note and a toast.
 */
import { useState } from 'react'
import { Button } from '../../look/Button.tsx'
import { Working } from '../../look/Dot.tsx'
import { typeset } from '../../look/typeset.tsx'
import { addNote } from '../../store/demo/demoArrivals.ts'
import { log } from '../../store/writeJournal.ts'
import { t, useText } from '../../store/interfaceLanguage.ts'
import { toast } from '../../store/showNotices.ts'
import { PilotBrowser } from './PilotBrowser.tsx'
import { useCues, useOnce } from './cues.ts'
import { PILOT_CUES, PILOT_DMS, PILOT_START } from './pilotScript.ts'
import { SceneHead } from './SceneHead.tsx'
import { stateAt, SceneStep } from './SceneStep.tsx'
import './PilotPanel.css'

/**
 * Taken out at module level because keepRecord, outside the component, needs them too.
 */
const { title, request, tools, steps } = PILOT_DMS

/** Once the user allows it, the application works a client's site as a person would, and shows every move. */
export function PilotPanel({ onClose }: { onClose: () => void }) {
  const t = useText()
  const [authorised, setAuthorised] = useState(false)
  const stage = useCues(PILOT_START, PILOT_CUES, authorised)
  // Steps count from 0, so the end is one past the last index: with six steps, 5 is still under
  // way and 6 is done.
  const done = stage.step === steps.length
  // A stage that stands before the first step counts as 0, which keeps the counter from going
  // negative and the index into steps valid.
  const reached = Math.max(0, stage.step)
  useOnce(done, keepRecord)

  // The test for done must precede the last line: at the end, reached equals the number of steps,
  // and steps[reached] would be undefined despite the exclamation mark.
  function hint(): string {
    if (!authorised) return t('dossier.pilot.gateHint', { tools: tools.join(' + '), steps: steps.length })
    if (done) return t('dossier.pilot.doneHint')
    return t('dossier.pilot.stepHint', { i: reached + 1, n: steps.length, label: steps[reached]!.label })
  }

  // Cancel is offered before the consent and close after the end. In between neither is drawn, so
  // the panel itself offers no way to leave halfway.
  return (
    <section className="table-pane scene wide pilot" aria-label={t('dossier.pilot.eyebrow')}>
      <SceneHead over={t('dossier.pilot.eyebrow')} title={t('common.quote', { text: request })} hint={hint()}>
        {!authorised && (
          <>
            <Button kind="main" onClick={() => setAuthorised(true)}>
              {t('dossier.pilot.authorize')}
            </Button>
            <Button kind="plain" onClick={onClose}>
              {t('common.cancel')}
            </Button>
          </>
        )}
        {authorised && !done && <Working>{t('report.gate.inProgress')}</Working>}
        {done && <Button onClick={onClose}>{t('common.close')}</Button>}
      </SceneHead>
      <div className="pilot-desk">
        <div className="pilot-log">
          <h2>
            {t('dossier.pilot.log')}
            <span>{`${reached}/${steps.length}`}</span>
          </h2>
          <ol lang="fr">
            {steps.map(({ id, label }, i) => (
              <SceneStep key={id} state={stateAt(i, stage.step)} label={label} />
            ))}
          </ol>
          <p className="smallest">{typeset(t('dossier.pilot.footnote'))}</p>
        </div>
        <PilotBrowser stage={stage} driven={authorised} />
      </div>
    </section>
  )
}

/** What was done stays in the journal and in the dossier. */
function keepRecord(): void {
  // This runs outside rendering, where hooks are not allowed, so the texts come from the imported
  // t and not from useText.
  const count = steps.length
  log({ kind: 'pilot', title, detail: t('dossier.pilot.logDetail', { steps: count, tools: tools.length }), tools })
  // Labels A and B become "1. A 2. B", numbered from 1 as in the hint.
  const moves = steps.map(({ label }, i) => `${i + 1}. ${label}`).join(' ')
  addNote(
    t('dossier.pilot.noteTitle'),
    t('dossier.pilot.noteText', { title, steps: moves }),
    ['A-124', 'A-126'],
    t('dossier.pilot.noteMeta', { count }),
  )
  toast(t('dossier.pilot.doneTitle'), t('dossier.pilot.doneDetail'), 'ok')
}
