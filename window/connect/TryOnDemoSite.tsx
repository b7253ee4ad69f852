/*
 * Has the model review a fictional worksheet as soon as the section appears, then shows the
 * versions before and after with what changed. `start` awaits the answer, compares both worksheets
 * and passes the result to `end`, which sets the phase and reports it to `track`. They share the
 * counter `current`: `start` takes a number and `end` moves it on, so an answer that arrives after
 * a stop is dropped.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { DEMO_QUESTION, demoDraft } from '../../core/demo/demoQuestion.ts'
import type { DemoResult } from '../../core/guides/guideStepNames.ts'
import { routeFor } from '../../core/models/routeTreatments.ts'
import type { Worksheet } from '../../core/worksheetRecords.ts'
import { Button } from '../look/Button.tsx'
import { Working } from '../look/Dot.tsx'
import { SectionHead } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { useFocusAfter } from '../look/useFocusAfter.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { modelIdentity, noteModelCall, providerName } from '../store/models/modelStatus.ts'
import { carrierOf } from '../store/models/describeConnection.ts'
import { getState, useDesk } from '../store/state.ts'
import { compareWorksheets, type WorksheetComparison } from './compareWorksheets.ts'
import { guideFailureText, useGuideText } from './guideText.ts'
import { useShown } from './useShown.ts'
import { Version } from './ComparedWorksheet.tsx'
import type { Track } from './trackConnecting.ts'
import './TryOnDemoSite.css'

/**
 * `since` feeds the clock while waiting. `by` holds the provider as it was when the run started,
 * so a later change of settings does not alter who is named as the reviewer.
 */
type Run =
  | { phase: 'running'; since: number }
  | { phase: 'done'; by: string; draft: Worksheet; rewritten: Worksheet; comparison: WorksheetComparison }
  | { phase: 'failed'; reason: string }
  | { phase: 'stopped' }

interface TryOnDemoSiteProps {
  api: Bridge
  /** The connection that the screen is about. Another one answers where that one reviews the worksheets. */
  provider: string
  track: Track
}

/** The model reviews one worksheet of the fictional site, and both versions stand side by side. */
export function DemoProof({ api, provider, track }: TryOnDemoSiteProps) {
  const t = useText()
  const text = useGuideText()
  const settings = useDesk((state) => state.settings)
  const ownPieces = useDesk((state) => state.pieces)
  // Composed on this side, once, so that there is a worksheet to read while the model works. When
  // the answer comes, the draft returned with it takes this one's place.
  const [composed] = useState(() => demoDraft(DEMO_QUESTION))
  // There is no idle phase: the effect below starts a run on mount, and the first render already
  // shows it as running.
  const [run, setRun] = useState<Run>(() => ({ phase: 'running', since: Date.now() }))
  // 0 means that no run was ever started. It is a ref because a change must be visible at once to
  // a pending `start` and needs no render.
  const current = useRef(0)
  const proof = useRef<HTMLElement>(null)
  // One ref serves both the stop button and the retry button, since the phases never show the two
  // together.
  const runButton = useFocusAfter<HTMLButtonElement>(run.phase)
  const isShown = useShown()
  const answering = carrierOf(settings, 'worksheet')?.connection
  // Falls back to the screen's own provider when no connection carries the worksheets.
  const kind = answering?.profile.id ?? provider

  // Moving the counter on makes a pending answer stale. The first run takes 1, stopping it makes
  // 2, and when the answer arrives the test 2 === 1 fails. The request itself is not cancelled.
  function end(next: Run, result: DemoResult): void {
    current.current += 1
    setRun(next)
    track('model_demo_result', { provider: kind, result })
  }

  async function start(): Promise<void> {
    const number = ++current.current
    // True while the section is still shown and no stop or newer run has come in between.
    const awaited = (): boolean => isShown() && current.current === number
    // Read from the store when the run starts, so the outcome is noted for the model of that
    // moment even if the settings change during the wait.
    const { model, routing } = getState().settings
    // A model that is only proposed says nothing about another one that is in service.
    const counts = !model || routing?.assignments.worksheet.state === 'active'
    setRun({ phase: 'running', since: Date.now() })
    try {
      const { draft, rewritten } = await api.demoWithModel()
      // This must come before `noteModelCall`: a run that was stopped leaves no mark on the
      // model's status.
      if (!awaited()) return
      if (counts) noteModelCall(true, undefined, modelIdentity(model))
      const comparison = compareWorksheets(draft, rewritten)
      end({ phase: 'done', by: kind, draft, rewritten, comparison }, comparison.unchanged ? 'unchanged' : 'displayed')
    } catch (error) {
      // A failure that arrives late is dropped too, or it would replace the stopped state or the
      // state of a newer run.
      if (!awaited()) return
      const reason = guideFailureText(error, kind, text)
      if (counts) noteModelCall(false, reason, modelIdentity(model))
      end({ phase: 'failed', reason }, 'failed')
    }
  }

  // Once only, though the screen be built twice: a run may be billed.
  const begin = useEffectEvent(() => {
    // The ref survives when React runs the mount effect a second time in development; it then
    // holds 1, and only the scrolling is repeated.
    if (current.current === 0) void start()
    proof.current?.scrollIntoView({ block: 'start' })
  })
  // `begin` is an effect event and so stays out of the dependencies; the empty list keeps a change
  // of settings from starting another run.
  useEffect(() => begin(), [])

  const done = run.phase === 'done' ? run : null
  const pieces = [...composed.ctx.pieces, ...ownPieces]
  // Looks for a transcription route on the connection that answers. This run sends no audio, so
  // the closing line says either that audio is untested or that there is none.
  const hasAudio = answering && routeFor(answering, 'transcription')
  return (
    <section ref={proof} className="proof">
      <SectionHead ink title={typeset(t('connect.proof.question', { question: DEMO_QUESTION }))} />
      <p className="second-line">{typeset(t('connect.proof.demoOnly'))}</p>
      <div className="proof-state">
        {run.phase === 'running' && (
          <>
            <p>
              <Working>{t('connect.proof.running', { brand: providerName(kind) })}</Working>{' '}
              <Elapsed since={run.since} />
            </p>
            <Button ref={runButton} onClick={() => end({ phase: 'stopped' }, 'cancelled')}>
              {t('connect.proof.stopWaiting')}
            </Button>
          </>
        )}
        {run.phase === 'failed' && <p role="alert">{typeset(`${t('connect.proof.failed')} — ${run.reason}`)}</p>}
        {run.phase === 'stopped' && <p role="status">{typeset(t('connect.proof.stopped'))}</p>}
        {(run.phase === 'failed' || run.phase === 'stopped') && (
          <Button ref={runButton} onClick={() => void start()}>
            {t('connect.proof.again')}
          </Button>
        )}
        {done && (
          <p role="status">
            {t('connect.proof.reviewedBy', { brand: providerName(done.by) })}{' '}
            {done.comparison.unchanged && t('connect.proof.nothing')}
          </p>
        )}
      </div>
      <div className="proof-versions">
        <Version title={t('connect.proof.before')} worksheet={done?.draft ?? composed.draft} pieces={pieces} />
        {done && (
          <Version
            title={t('connect.proof.after')}
            worksheet={done.rewritten}
            pieces={pieces}
            marks={done.comparison.sections}
          />
        )}
      </div>
      {done && <Changes comparison={done.comparison} />}
      <p className="second-line">
        {hasAudio
          ? `${t('connect.proof.audioUntested')} — ${t('connect.proof.audioUntestedHint')}`
          : t('connect.proof.audioNone')}
      </p>
    </section>
  )
}

/**
 * Starts at `since`, so the first figure is 0, and then follows the real clock. A start at 10,000
 * ms read at 13,400 ms gives 3 seconds.
 */
function Elapsed({ since }: { since: number }) {
  const t = useText()
  const [now, setNow] = useState(since)
  // The interval ends with the component, which is unmounted as soon as the phase is no longer
  // running.
  useEffect(() => {
    const clock = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(clock)
  }, [])
  // A system clock that is set back would give a negative span; it is held at 0.
  const seconds = Math.max(0, Math.round((now - since) / 1000))
  return <span className="second-line">· {t('connect.proof.elapsed', { seconds })}</span>
}

/**
 * Gives totals before and after only. Equal totals can hide a replaced citation or proposal, which
 * the comparison's `unchanged` does take into account.
 */
function Changes({ comparison: { citations, proposals } }: { comparison: WorksheetComparison }) {
  const t = useText()
  const counts = t('connect.proof.counts', {
    citationsBefore: citations.before,
    citationsAfter: citations.after,
    proposalsBefore: proposals.before,
    proposalsAfter: proposals.after,
  })
  return (
    <p>
      <strong>{t('connect.proof.changed')}</strong> · {counts} ·{' '}
      <span className="second-line">{t('connect.proof.coarse')}</span>
    </p>
  )
}
