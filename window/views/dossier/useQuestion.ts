import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { WorkflowId, Worksheet } from '../../../core/worksheetRecords.ts'
import { tellFrozen } from '../../store/opening/loadSite.ts'
import { ask as askStore } from '../../store/worksheets/askQuestion.ts'
import { composeAhead } from '../../store/worksheets/prepareAnswer.ts'
import type { OnAsk } from './dossierNavigation.ts'

const ASK_DELAY_MS = 250

interface Question {
  text: string
  workflow: WorkflowId | undefined
}

/**
 * Puts questions to the dossier, one at a time: another one is dropped until the first has its answer. `onAsk`, which
 * hears of each that is taken, stays the same function.
 */
export function useQuestion(onAsk: () => void, onAnswer: (worksheet: Worksheet) => void) {
  /** What stands in the ask bar. */
  const [question, setQuestion] = useState('')
  const [asked, setAsked] = useState<Question | null>(null)
  const asking = useRef(false)
  const ask = useCallback<OnAsk>(
    (typed, workflow) => {
      const text = typed.trim()
      if (!text || asking.current) return
      asking.current = true
      onAsk()
      setQuestion(text)
      setAsked({ text, workflow })
    },
    [onAsk],
  )
  const answer = useEffectEvent(({ text, workflow }: Question) => {
    asking.current = false
    setAsked(null)
    const answered = askStore(text, 'question', workflow)
    if (answered) onAnswer(answered)
    else tellFrozen()
  })
  useEffect(() => {
    if (!asked) return
    // It is answered once it has been shown for a moment and its answer is ready.
    let awaited = 2
    const arrive = (): void => {
      if (--awaited === 0) answer(asked)
    }
    const timer = setTimeout(arrive, ASK_DELAY_MS)
    const stop = composeAhead(asked.text, asked.workflow, arrive)
    return () => {
      clearTimeout(timer)
      stop()
    }
  }, [asked])
  return { question, setQuestion, ask, asked: asked?.text ?? null }
}
