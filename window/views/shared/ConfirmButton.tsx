import { useState } from 'react'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import './ConfirmButton.css'

interface ConfirmButtonProps {
  action: string
  /** What tells it from others of the same words. */
  about: string
  title?: string
  question: string
  yes: string
  asking: boolean
  onAsking: (asking: boolean) => void
  /** It is being done. */
  busy: boolean
  onYes: () => void
}

/** A button that asks, in its own place, whether it is meant. */
export function ConfirmButton({
  action,
  about,
  title,
  question,
  yes,
  asking,
  onAsking,
  busy,
  onYes,
}: ConfirmButtonProps) {
  const t = useText()
  // The focus follows the question, and comes back to the button.
  const [asked, setAsked] = useState(false)
  if (!asking) {
    return (
      <Button
        key="action"
        ref={handOnFocus}
        small
        about={about}
        title={title}
        autoFocus={asked}
        busy={busy}
        onClick={() => {
          setAsked(true)
          onAsking(true)
        }}
      >
        {action}
      </Button>
    )
  }
  return (
    <span ref={handOnFocus} className="ask-again" role="group" aria-label={question}>
      <span className="ask-again-question">{typeset(question)}</span>
      <Button small about={about} busy={busy} onClick={onYes}>
        {yes}
      </Button>
      <Button key="cancel" kind="plain" small autoFocus onClick={() => onAsking(false)}>
        {t('common.cancel')}
      </Button>
    </span>
  )
}
