/*
 * Plays a scripted agent run that stops at the step marked for validation. Timers carry it through
 * the earlier steps, then onReady tells the parent, which passes back a worksheet. From there the
 * reminders in that worksheet drive the scene: once none is still proposed, the run counts as
 * finished and is written to the journal.
 */
import { useEffect, useState } from 'react'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { Marked, Working } from '../../look/Dot.tsx'
import { log } from '../../store/writeJournal.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { AGENT_PREPARE_REMINDERS, AGENT_QUESTION } from './agentScript.ts'
import { useOnce } from './cues.ts'
import { SceneHead } from './SceneHead.tsx'
import { SceneStep, type StepState } from './SceneStep.tsx'

interface AgentRunProps {
  /** The agent has come to the step that waits for the user. */
  onReady: () => void
  /** What it handed over, as the user has left it so far. */
  worksheet: Worksheet | null
}

/** An agent prepares the morning's meeting step by step, then waits: nothing leaves without the user. */
export function AgentRun({ onReady, worksheet }: AgentRunProps) {
  const t = useText()
  const elapsed = useElapsed()
  // The number of ended steps is also the index of the step under way.
  const current = elapsed.length
  const reminders = worksheet?.proposals.filter(({ kind }) => kind === 'reminder') ?? []
  const sent = reminders.filter(({ status }) => status === 'sent').length
  // A worksheet without reminders is finished at once, because every holds for an empty list. The
  // null test keeps the scene from ending before a worksheet has come.
  const finished = worksheet !== null && reminders.every(({ status }) => status !== 'proposed')
  const sentWords = t('dossier.agent.reminderSent', { count: sent })

  useOnce(AGENT_PREPARE_REMINDERS[current]?.validation === true, onReady)
  useOnce(finished, () =>
    log({
      kind: 'agent',
      title: t('dossier.agent.logTitle'),
      detail: t('dossier.agent.logDetail', { steps: AGENT_PREPARE_REMINDERS.length - 1, reminders: sentWords }),
      tools: ['Dossier', 'Registre', 'Planning', 'Outlook'],
    }),
  )

  function stateOf(i: number): StepState {
    // The test for finished must come first: the index stays on the validation step for good, so
    // position alone would leave that step waiting. With current 3, steps 0 to 2 are done, 3 is
    // running or waiting, and 4 is to come.
    if (i < current || finished) return 'done'
    if (i > current) return 'to-come'
    return worksheet ? 'waiting' : 'running'
  }

  function outcome(): string {
    if (!finished) return t('dossier.agent.onTheTable')
    return sent > 0 ? t('dossier.agent.sentViaOutlook', { reminders: sentWords }) : t('dossier.agent.nothingToSend')
  }

  return (
    <section className="table-pane scene agent" aria-label={t('dossier.agent.aria')}>
      <SceneHead
        over={t('dossier.agent.eyebrow')}
        title={t('common.quote', { text: AGENT_QUESTION })}
        status={
          worksheet ? (
            <span className="second-line" role="status">
              <Marked kind={finished ? 'reachable' : 'due-this-week'}>
                {t(finished ? 'dossier.agent.finished' : 'dossier.agent.awaitingValidation')}
              </Marked>
            </span>
          ) : (
            <Working>{t('report.gate.inProgress')}</Working>
          )
        }
      />
      <ol className="scene-steps" lang="fr">
        {AGENT_PREPARE_REMINDERS.map(({ tool, label, detail, validation }, i) => (
          <SceneStep
            key={label}
            state={stateOf(i)}
            tool={tool}
            label={label}
            detail={validation && worksheet ? outcome() : detail}
            time={i < current ? `${elapsed[i]!.toFixed(1)} s` : undefined}
          />
        ))}
      </ol>
    </section>
  )
}

/** Runs the timed steps; answers when each finished one ended, in seconds since the scene was shown. */
function useElapsed(): number[] {
  // The initialiser reads the clock on the first render. Times are running totals from there:
  // steps of 800 and 1200 ms show about 0.8 s and 2.0 s.
  const [start] = useState(() => performance.now())
  const [elapsed, setElapsed] = useState<number[]>([])
  useEffect(() => {
    const step = AGENT_PREPARE_REMINDERS[elapsed.length]
    // At the validation step, or past the end of the script, no timer is set and the list stops
    // growing.
    if (!step || step.validation) return
    // Each timer adds one entry in a new array, which makes the effect run again for the next
    // step. The clean-up drops a pending timer when the scene goes away.
    const timer = setTimeout(() => setElapsed([...elapsed, (performance.now() - start) / 1000]), step.duration)
    return () => clearTimeout(timer)
  }, [elapsed, start])
  return elapsed
}
