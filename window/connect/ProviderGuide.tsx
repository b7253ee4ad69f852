/*
 * Leads the user through one provider's steps and remembers which are declared done, which is open
 * and what spending limit was stated. Progress is read once when the screen appears, and later
 * changes go through one function that writes them and updates the state. Declaring a step opens
 * the next one left, and the last step holds the key form that makes the connection. Views and
 * actions are reported to the tracker on the way.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Guide } from '../../core/guides/guides.ts'
import type { GuideStepId } from '../../core/guides/guideStepNames.ts'
import { Button } from '../look/Button.tsx'
import { SectionHead } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { formatDateShort } from '../store/interfaceDates.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { DeclaredCapForm } from './MonthlyLimit.tsx'
import { useGuideText } from './guideText.ts'
import { type Connecting, KeyForm } from './KeyForm.tsx'
import { Block } from './Block.tsx'
import { PayerActions } from './MailToPayer.tsx'
import { type GuideProgress, readProgress, writeProgress } from './guideProgress.ts'
import { StepRow } from './GuideStep.tsx'
import { named } from './trackConnecting.ts'
import './ProviderGuide.css'

/** One provider's guide: what to have at hand, then its steps, one open at a time. */
export function GuideScreen({ guide, onBack, ...connecting }: Connecting & { guide: Guide; onBack: () => void }) {
  const t = useText()
  const text = useGuideText()
  const { track } = connecting
  const { provider, brand, steps } = guide
  // The assertion rests on every guide having at least one step.
  const last = steps.at(-1)!
  // The first step in guide order that is not done, whatever order they were declared in;
  // undefined once all are done.
  const firstLeft = (done: GuideStepId[]) => steps.find(({ id }) => !done.includes(id))?.id
  // Read for the provider at the first render only, so a parent that switches to another guide has
  // to mount a new screen.
  const [progress, setProgress] = useState(() => readProgress(provider))
  // The remembered step wins, then the first one left, then the last when everything is done.
  const [open, setOpen] = useState(progress.open ?? firstLeft(progress.done) ?? last.id)
  // Counted over the guide's steps, not the stored ids, so an id that the guide no longer has
  // cannot push the count above the total.
  const declared = steps.filter(({ id }) => progress.done.includes(id)).length

  // Steps already reported while this screen is mounted. A ref is enough, because nothing on
  // screen depends on it.
  const viewed = useRef(new Set<GuideStepId>())
  // An effect event sees the current track and guide, so the effect below can depend on the open
  // step alone. Reopening a step reports nothing new.
  const reportViewed = useEffectEvent((step: GuideStepId) => {
    if (!viewed.current.has(step)) track('model_guide_step_viewed', { ...named(guide), step })
    viewed.current.add(step)
  })
  useEffect(() => reportViewed(open), [open])

  // The patch is laid over the progress of the current render. Two calls in one handler would both
  // start from the same value and the second would drop the first, so related fields go in a
  // single patch.
  function change(patch: Partial<GuideProgress>): void {
    setProgress(writeProgress(provider, { ...progress, ...patch }))
    // Patches without an open step, such as a new cap, leave the current one open.
    if (patch.open) setOpen(patch.open)
  }

  // Works as a toggle. Taking a declaration back reports nothing and opens no other step.
  function declare(step: GuideStepId): void {
    if (progress.done.includes(step)) return change({ done: progress.done.filter((id) => id !== step) })
    const done = [...progress.done, step]
    // With steps a, b, c and b already done, declaring a gives [b, a] and opens c.
    const next = firstLeft(done)
    track('model_guide_step_action', { ...named(guide), step, action: 'confirm_done' })
    // When no step is left, next is undefined, the spread adds nothing and the open step stays as
    // it is.
    change({ done, ...(next && { open: next }) })
  }

  // Any step can be opened by hand, and the skip button goes straight to the last one without
  // declaring the others done. The mail to the payer is left out for Ollama.
  return (
    <section>
      <SectionHead ink title={t('connect.guide.eyebrow', { brand })}>
        <p className="second-line">
          {t('connect.guide.verifiedOn', { date: formatDateShort(guide.verifiedOn) })} ·{' '}
          {t('connect.guide.progress', { done: declared, total: steps.length })}
        </p>
      </SectionHead>
      {guide.alreadyCustomer && (
        <details className="guide-branch">
          <summary>{typeset(text(guide.alreadyCustomer.title))}</summary>
          <p>{typeset(text(guide.alreadyCustomer.body))}</p>
        </details>
      )}
      <Block title={t('connect.guide.prepare')}>
        <ul className={guide.preparation.length > 1 ? 'connect-dashes' : undefined}>
          {guide.preparation.map((key) => (
            <li key={key}>{typeset(text(key))}</li>
          ))}
        </ul>
      </Block>
      <ol className="guide-steps">
        {steps.map((step) => (
          <StepRow
            key={step.id}
            brand={brand}
            step={step}
            open={step.id === open}
            done={progress.done.includes(step.id)}
            onOpen={() => change({ open: step.id })}
            onDone={() => declare(step.id)}
            onAction={(action) => track('model_guide_step_action', { ...named(guide), step: step.id, action })}
          >
            {step.id === 'spending_limit' && (
              <DeclaredCapForm brand={brand} cap={progress.cap} onCap={(cap) => change({ cap })} />
            )}
            {step === last && <KeyForm {...connecting} guide={guide} />}
          </StepRow>
        ))}
      </ol>
      <div className="connect-buttons">
        <Button onClick={onBack}>{t('connect.guide.back')}</Button>
        <Button onClick={() => change({ open: last.id })}>
          {t(provider === 'ollama' ? 'connect.guide.skipToAddress' : 'connect.guide.skipToKey', {
            number: last.number,
          })}
        </Button>
      </div>
      {provider !== 'ollama' && (
        <div className="connect-aside">
          <Block title={t('connect.payer.title')}>
            <PayerActions
              provider={provider}
              onUse={() => track('model_guide_paused', { ...named(guide), step: open, reason: 'payer' })}
            />
          </Block>
        </div>
      )}
    </section>
  )
}
