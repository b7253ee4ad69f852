import type { Language } from '../../core/siteRecords.ts'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import './TutorialTranscript.css'

/** What is said in a meeting or a film, line by line. */
export function TutorialTranscript({ text, lang, open }: { text: string; lang: Language; open?: boolean }) {
  const t = useText()
  return (
    <details className="tutorial-transcript" open={open}>
      <summary>{t('tutorial.transcript')}</summary>
      <p lang={lang}>{typeset(text)}</p>
    </details>
  )
}
