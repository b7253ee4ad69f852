/*
 * Takes a question, typed or picked from the standard ones, and sends either through the same
 * `onAsk`. The typed text belongs to the parent: each change goes up through `onQuestion` and
 * comes back as `question`. While `pending` holds, the field, the submit button and the choices
 * are all disabled, so no second question leaves from here.
 */
import type { Ref } from 'react'
import { WORKFLOW_CHIPS } from '../../../core/worksheets/quickQuestions.ts'
import type { WorkflowId } from '../../../core/worksheetRecords.ts'
import { Button } from '../../look/Button.tsx'
import { Choice, Choices } from '../../look/Choice.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { useDesk } from '../../store/state.ts'
import { WORKFLOW_COPY } from '../../store/worksheets/askQuestion.ts'
import { prepareAnswer } from '../../store/worksheets/prepareAnswer.ts'
import type { OnAsk } from './dossierNavigation.ts'
import './AskBar.css'

interface AskBarProps {
  question: string
  onQuestion: (question: string) => void
  onAsk: OnAsk
  /**
   * CentreColumn sets this for as long as a question waits for its answer.
   */
  pending: boolean
  /** What the worksheet on the table answers. */
  workflow?: WorkflowId
  /**
   * Gives the parent the input element itself.
   */
  ref: Ref<HTMLInputElement>
}

/** Where the dossier is asked, in one's own words or by a standard question. */
export function AskBar({ question, onQuestion, onAsk, pending, workflow, ref }: AskBarProps) {
  const t = useText()
  const demo = useDesk((state) => state.mode === 'demo')
  // React's onFocus bubbles, so prepareAnswer runs when focus reaches any control in the bar, and
  // again when it moves from one to the next.
  return (
    <div className="ask" onFocus={prepareAnswer}>
      <form
        className="ask-bar"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault()
          // A typed question goes without a workflow id, whereas a standard one sends its
          // translated text together with its id.
          onAsk(question)
        }}
      >
        <input
          ref={ref}
          type="text"
          autoComplete="off"
          spellCheck={false}
          aria-label={t('dossier.ask.label')}
          placeholder={t(demo ? 'dossier.ask.placeholderDemo' : 'dossier.ask.placeholder')}
          value={question}
          disabled={pending}
          onChange={(event) => onQuestion(event.target.value)}
        />
        <Button kind="main" type="submit" disabled={pending}>
          {t('dossier.ask.submit')}
        </Button>
      </form>
      <Choices label={t('dossier.ask.chips')} className="ask-chips">
        {WORKFLOW_CHIPS.map(({ id }) => (
          <Choice
            key={id}
            text={t(WORKFLOW_COPY[id].label)}
            chosen={id === workflow}
            disabled={pending}
            onClick={() => onAsk(t(WORKFLOW_COPY[id].question), id)}
          />
        ))}
      </Choices>
    </div>
  )
}
