/*
 * Shows the terms in the interface language and waits for the user to accept them or quit.
 * Accepting is recorded over the bridge before `onAccepted` lets the parent go on. Saving a copy
 * is a side path that changes only the line in the foot. Unlike the other sheets, this one passes
 * no `onOutside` and does not use useEscape.
 */
import { useState } from 'react'
import { TERMS_TEXT, TERMS_VERSION } from '../../../locales/termsText.ts'
import { Button } from '../../look/Button.tsx'
import { Sheet } from '../../look/Sheet.tsx'
import { typeset } from '../../look/typeset.tsx'
import { bridge } from '../../store/bridge.ts'
import { currentLanguage, useText } from '../../store/interfaceLanguage.ts'
import { useModalSheet } from './modal.ts'
import './TermsSheet.css'

/** The first thing that a user meets. Only accepting or quitting leads on. */
export function TermsSheet({ onAccepted }: { onAccepted: () => void }) {
  const t = useText()
  const ref = useModalSheet()
  // Blocks accepting and quitting while the acceptance is being recorded; saving a copy stays
  // possible.
  const [busy, setBusy] = useState(false)
  const [copy, setCopy] = useState<string | null>(null)
  const language = currentLanguage()
  const text = TERMS_TEXT[language]

  async function accept(): Promise<void> {
    setBusy(true)
    try {
      // The language is recorded with the version because it tells which wording was on screen. If
      // this fails, `onAccepted` is not called and the buttons work again.
      await bridge().acceptTerms(TERMS_VERSION, language)
      onAccepted()
    } finally {
      setBusy(false)
    }
  }

  async function save(): Promise<void> {
    const path = await bridge().saveTerms(text, language)
    // Without a path the line in the foot stays as it was, so an earlier copy remains named.
    if (path) setCopy(path)
  }

  // The first line of the text serves as the label of the scrolling part, so the text must contain
  // a line break: without one, indexOf gives -1 and the label would lose its last character.
  return (
    <Sheet
      ref={ref}
      className="terms"
      over={t('terms.label')}
      title={t('terms.title')}
      intro={t('terms.intro')}
      foot={
        <>
          <Button onClick={() => void save()}>{t('terms.save')}</Button>
          <Version copy={copy} />
          <Button disabled={busy} onClick={() => void bridge().quit()}>
            {t('terms.decline')}
          </Button>
          <Button kind="main" disabled={busy} onClick={() => void accept()}>
            {t('terms.accept')}
          </Button>
        </>
      }
    >
      <ul className="terms-points">
        {(['free', 'asIs', 'key'] as const).map((point) => (
          <li key={point}>{typeset(t(`terms.points.${point}`))}</li>
        ))}
      </ul>
      <p className="terms-pointer">{typeset(t('terms.literacy.pointer'))}</p>
      <div className="terms-text" tabIndex={0} role="document" aria-label={text.slice(0, text.indexOf('\n'))}>
        {text}
      </div>
    </Sheet>
  )
}

/** Which text this is, or where its last copy lies. */
function Version({ copy }: { copy: string | null }) {
  const t = useText()
  if (copy) {
    return (
      <span className="terms-version terms-copy" title={copy} role="status">
        {copy}
      </span>
    )
  }
  // The mark '|' stands in for the number so that the translation can be cut around it: 'a | b'
  // gives 'a ' and ' b', and the number goes between them in a span of its own. A translation must
  // not contain that mark itself.
  const [before, after] = t('terms.version', { version: '|' }).split('|')
  return (
    <span className="terms-version">
      {before}
      <span className="file-name">{TERMS_VERSION}</span>
      {after}
    </span>
  )
}
