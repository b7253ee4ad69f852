/*
 * Lays out the guided exercise on an example site: tools, steps, the parts that the draft calls
 * for, and a restart. The draft comes from the desk store, and the parts come and go with its
 * step, source, PDF and composition. Longer work goes through the runner that is handed in, whose
 * `busy` locks the buttons that start it. On a frozen site a notice takes the place of the draft's
 * parts.
 */
import { PencilLine } from 'lucide-react'
import { useRef, useState } from 'react'
import type { ReportDraft } from '../../core/siteState.ts'
import { Button } from '../look/Button.tsx'
import { Check } from '../look/Check.tsx'
import { PageHead } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { loadWhenOpened } from '../shell/loadWhenOpened.tsx'
import { openConnect, show } from '../shell/openScreen.ts'
import { bridge } from '../store/bridge.ts'
import { newTutorial } from '../store/demo/startTutorial.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { modelPossible } from '../store/models/modelStatus.ts'
import { useDesk } from '../store/state.ts'
import { type Example, prepareDraft, setReviewed, stepOf } from './tutorialProgress.ts'
import { TutorialSteps } from './TutorialSteps.tsx'
import type { Runner } from './runner.ts'
import { bringIntoView } from './scrolling.ts'
import { TutorialEnd } from './TutorialEnd.tsx'
import './TutorialExercise.css'

/**
 * Made once for the module: a component created during rendering would be a new type each time,
 * and React would throw its state away.
 */
const NewReport = loadWhenOpened(async () => (await import('../reports/NewReport.tsx')).NewReport)

interface ExerciseProps {
  example: Example
  runner: Runner
  onOwn: () => void
}

/** The tutorial on its example site: from the transcript to the example's PDF. */
export function TutorialExercise(props: ExerciseProps) {
  const { example, runner, onOwn } = props
  const { busy, run } = runner
  const t = useText()
  const draft = useDesk((state) => state.reportDraft)
  // Any value but null makes the exercise read-only, whichever reason it gives.
  const frozen = useDesk((state) => state.frozen !== null)
  // Not stored anywhere, so the steps are back when the exercise is next mounted.
  const [hidden, setHidden] = useState(false)
  // The parts below are not exclusive. At step 1, unless the draft is in phase `run`, the ways to
  // a draft are offered, and a draft that has a source shows beneath them. The PDF part stands
  // above the sheet, which stays on the page.
  return (
    <>
      <PageHead over={t('tutorial.label')} title={t('tutorial.title')} />
      <div className="tutorial-tools">
        <Button kind="link" onClick={() => setHidden(!hidden)}>
          {t(hidden ? 'tutorial.show' : 'tutorial.hide')}
        </Button>
        <Button kind="link" onClick={toDossier}>
          {t('tutorial.close')}
        </Button>
        <Button kind="link" disabled={busy} onClick={onOwn}>
          {t('tutorial.own')}
        </Button>
        <Button kind="link" disabled={busy} onClick={() => run(() => bridge().reveal(example.dir))}>
          {t('tutorial.folder')}
        </Button>
      </div>
      <TutorialSteps {...{ example, draft, runner, hidden }} />
      {frozen && <p className="tutorial-notice">{typeset(t('tutorial.frozen'))}</p>}
      {!frozen && draft && (
        <>
          {stepOf(draft) === 1 && draft.phase !== 'run' && <Ways {...props} draft={draft} />}
          {draft.pdf && <TutorialEnd {...props} draft={draft} pdf={draft.pdf} />}
          {draft.source && <Draft {...props} draft={draft} />}
        </>
      )}
      <details className="tutorial-restart">
        <summary>{t('tutorial.restart')}</summary>
        <p className="second-line">{typeset(t('tutorial.restartHint'))}</p>
        <Button disabled={busy} onClick={() => run(newTutorial)}>
          {t('tutorial.restart')}
        </Button>
      </details>
    </>
  )
}

/**
 * The draft is required here, because the parts that take these props are rendered only when the
 * store has one.
 */
interface DraftProps extends ExerciseProps {
  draft: ReportDraft
}

/** The supplied draft, or one that the user's model writes. */
function Ways({ example, draft, runner: { busy, run } }: DraftProps) {
  const t = useText()
  // Without a usable model the second button stays, but leads to the connection page and not
  // through the runner. Once the draft has a source, the supplied draft can still be chosen, only
  // without the main emphasis.
  const model = useDesk((state) => modelPossible(state.settings))
  return (
    <div className="tutorial-ways">
      <div>
        <Button
          kind={draft.source ? 'ordinary' : 'main'}
          disabled={busy}
          onClick={() => run(() => prepareDraft(example, true))}
        >
          {t('tutorial.prepared')}
        </Button>
        <p className="second-line">{typeset(t('tutorial.preparedHint'))}</p>
      </div>
      <div>
        <Button disabled={busy} onClick={model ? () => run(() => prepareDraft(example, false)) : toConnect}>
          {t(model ? 'tutorial.generate' : 'tutorial.connect')}
        </Button>
        <p className="second-line">{typeset(t('tutorial.generateHint'))}</p>
      </div>
    </div>
  )
}

/**
 * Puts two aids around the report editor: a jump to an owner's field, and the mark that the draft
 * was reviewed. Both find their target by selector inside this section, so they depend on
 * `data-first-owner` and `draft-bar` in the rendered markup; renaming either there breaks the aid
 * without a type error.
 */
function Draft({ example, draft }: DraftProps) {
  const t = useText()
  const sheet = useRef<HTMLElement>(null)
  const { composition, tutorial } = draft

  function goToOwner(): void {
    const fields = sheet.current?.querySelectorAll<HTMLInputElement>('[data-first-owner]') ?? []
    // Several fields can carry the mark while some are hidden. Of a hidden and a visible one the
    // visible is taken, since a hidden field cannot receive the focus.
    const owner = [...fields].find((field) => field.checkVisibility())
    if (!owner) return
    // The browser's own jump to the field is held back, so that it does not compete with the
    // centred scroll below.
    owner.focus({ preventScroll: true })
    owner.select()
    // Waits for the next frame, when focus and selection are already set.
    requestAnimationFrame(() => bringIntoView(owner, 'center'))
  }

  function review(reviewed: boolean): void {
    // Taking the mark away is passed on as well, but leaves the page where it is.
    setReviewed(example, reviewed)
    // The export's button stands at the draft's head.
    if (reviewed) bringIntoView(sheet.current?.querySelector('.draft-bar'))
  }

  // The owner's button needs at least one new action, and the review mark needs a composition. The
  // double negation matters: a bare count of 0 would be rendered as text.
  return (
    <section ref={sheet} className="tutorial-draft">
      <header>
        <p>{t(tutorial?.prepared ? 'tutorial.preparedLabel' : 'tutorial.generatedLabel')}</p>
        {!!composition?.newActions.length && (
          <Button small kind={tutorial?.reviewed ? 'ordinary' : 'main'} icon={PencilLine} onClick={goToOwner}>
            {t('tutorial.goToOwner')}
          </Button>
        )}
      </header>
      <NewReport draft={draft} onClose={toDossier} onIssued={toDossier} onSettings={toConnect} />
      {composition && (
        <div className="tutorial-review">
          <Check text={t('tutorial.reviewed')} on={tutorial?.reviewed ?? false} onCheck={review} />
        </div>
      )}
    </section>
  )
}

/**
 * Serves the close link as well as the editor's closing and issuing, so all three lead to the same
 * view.
 */
function toDossier(): void {
  show('dossier')
}

function toConnect(): void {
  openConnect('first_steps')
}
