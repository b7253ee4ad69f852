/*
 * Puts a yes-or-no question to the user in a modal sheet and passes the result to the question's
 * own `answer`. Cancel, Escape and a click outside all answer false. The sheet keeps no open
 * state, so it stays until its parent stops rendering it.
 */
import { Button } from '../../look/Button.tsx'
import { Sheet } from '../../look/Sheet.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { useModalSheet } from './modal.ts'
import type { Question } from '../openScreen.ts'
import { useEscape } from './useEscape.ts'

/** Asks whether to go ahead. */
export function Confirm({ question: { title, text, yes, answer } }: { question: Question }) {
  const t = useText()
  // The focus goes to the sheet itself, not to a button.
  const ref = useModalSheet()
  useEscape(() => answer(false))
  return (
    <Sheet
      ref={ref}
      title={title}
      intro={text}
      width={620}
      onOutside={() => answer(false)}
      foot={
        <>
          <span className="gap" />
          <Button onClick={() => answer(false)}>{t('common.cancel')}</Button>
          <Button kind="main" onClick={() => answer(true)}>
            {yes}
          </Button>
        </>
      }
    />
  )
}
