/*
 * Draws one step of a provider's guide as a list item: a header button and, when open, a body with
 * the instruction, the provider's link, a picture and the form passed as children. The parent
 * decides through props whether the step is open or done, and the row only reports clicks by
 * onOpen, onDone and onAction. What it keeps itself is the mismatch note and the last value of
 * `open`, by which it knows when it has just been unfolded.
 */
import { Check, CircleDashed } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { GuideStep } from '../../core/guides/guides.ts'
import type { GuideAction } from '../../core/guides/guideStepNames.ts'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import { Button } from '../look/Button.tsx'
import { classes } from '../look/classes.ts'
import { Icon } from '../look/Icon.tsx'
import { Outside } from '../look/Outside.tsx'
import { Prose, typeset } from '../look/typeset.tsx'
import { formatDateShort } from '../store/interfaceDates.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { useGuideText } from './guideText.ts'
import './GuideStep.css'

interface StepRowProps {
  brand: string
  step: GuideStep
  open: boolean
  done: boolean
  onOpen: () => void
  /**
   * Called by the same button whether the step is being marked as done or undone, so the parent
   * has to tell the two apart.
   */
  onDone: () => void
  /**
   * 'show_reference' is sent when the picture has loaded, not on a click, so a step that is folded
   * and opened again can send it again.
   */
  onAction: (action: GuideAction) => void
  /** The form that belongs to the step. */
  children: ReactNode
}

/** A step of a provider's guide: a line that opens on what there is to do. */
export function StepRow({ brand, step, open, done, onOpen, onDone, onAction, children }: StepRowProps) {
  const t = useText()
  const text = useGuideText()
  // Kept in the row and not in its body, so the note is still there when the step is folded and
  // reopened.
  const [mismatch, setMismatch] = useState(false)
  // Both may be absent. While the step is not done, its link is styled as the main action and the
  // button at the foot steps back to ordinary; without a link the foot button is the main one,
  // except in the step 'test'.
  const { link, reference } = step
  const row = useRef<HTMLLIElement>(null)
  // Starts from the first `open`, so a step that is already open when the guide appears does not
  // take the focus.
  const wasOpen = useRef(open)

  // The step above has just folded away, and with it the button that had the focus.
  useEffect(() => {
    if (open && !wasOpen.current) {
      // The first button of the row is its header, which is there whether the body is or not.
      // preventScroll leaves the movement to the next line, which scrolls no further than needed
      // to show the row.
      row.current?.querySelector('button')?.focus({ preventScroll: true })
      row.current?.scrollIntoView({ block: 'nearest' })
    }
    // Has to run on closing too. If it stayed true, a step opened for the second time would no
    // longer take the focus.
    wasOpen.current = open
  }, [open])

  function reportMismatch(): void {
    onAction('report_mismatch')
    setMismatch(true)
  }

  return (
    <li ref={row} className={classes('guide-step', done && 'done')}>
      <button type="button" className="guide-step-head" aria-expanded={open} onClick={onOpen}>
        <span className="guide-step-number">{step.number}</span>
        <Icon of={done ? Check : CircleDashed} />
        {text(step.title)}
      </button>
      {open && (
        <div className="guide-step-body">
          <Prose>{text(step.instruction)}</Prose>
          {step.console && <p>{typeset(t('connect.guide.console', { label: text(step.console) }))}</p>}
          <Labelled label={t('connect.guide.expected')} text={text(step.expected)} />
          {step.notes.length > 0 && (
            <ul className="connect-dashes second-line">
              {step.notes.map((note) => (
                <li key={note}>{typeset(text(note))}</li>
              ))}
            </ul>
          )}
          {link && (
            <>
              <div className="connect-buttons">
                <Outside
                  kind={done ? 'ordinary' : 'main'}
                  href={link.url}
                  title={link.url}
                  onClick={() => onAction('open_provider')}
                >
                  {t('connect.guide.open', { brand })}
                </Outside>
                <span className="second-line">{typeset(t('connect.guide.returnHint'))}</span>
              </div>
              <Labelled className="second-line" label={t('connect.guide.fallback')} text={text(link.fallback)} />
            </>
          )}
          {reference?.src && (
            <figure>
              <img src={reference.src} alt={text(reference.alt)} onLoad={() => onAction('show_reference')} />
              <figcaption className="smallest">
                {reference.capturedOn && formatDateShort(reference.capturedOn)}
              </figcaption>
            </figure>
          )}
          {children}
          <div className="guide-step-foot">
            <Button kind={done || link || step.id === 'test' ? 'ordinary' : 'main'} onClick={onDone}>
              {t(done ? 'connect.guide.undo' : 'connect.guide.done')}
            </Button>
            <p className="second-line">
              {typeset(`${t('common.quote', { text: text(step.confirmation) })} — ${t('connect.guide.declared')}`)}
            </p>
            <Button kind="plain" onClick={reportMismatch}>
              {t('connect.guide.mismatch')}
            </Button>
          </div>
          {mismatch && (
            <p className="second-line" role="status">
              {t('connect.guide.mismatchNote', { site: new URL(MAKER_SITE).host })}
            </p>
          )}
        </div>
      )}
    </li>
  )
}

function Labelled({ label, text, className }: { label: string; text: string; className?: string }) {
  return (
    <div className={className}>
      <strong>{label}</strong>
      <p>{typeset(text)}</p>
    </div>
  )
}
