/*
 * Writes a mail for someone else to carry out one provider's guide: the numbered steps and a line
 * on what they need, as plain text inside a mailto link. The provider picks the entry in GUIDES,
 * the interface language supplies the sentences, and the user's own mail program does the sending.
 */
import { Mail } from 'lucide-react'
import { GUIDES } from '../../core/guides/guides.ts'
import type { GuideProvider } from '../../core/guides/guideStepNames.ts'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { useGuideText } from './guideText.ts'
import './MailToPayer.css'

/** Hands a guide's steps to whoever holds the firm's card. The user chooses the recipient in their mail program. */
export function PayerActions({ provider, onUse }: { provider: GuideProvider; onUse: () => void }) {
  const t = useText()
  const text = useGuideText()
  const { brand, steps } = GUIDES[provider]
  // A mail body has no markup, so a step becomes two lines: "2. " with its title, then its
  // instruction indented by three spaces.
  const listed = steps.map(({ number, title, instruction }) => `${number}. ${text(title)}\n   ${text(instruction)}`)
  const subject = t('connect.payer.subject', { brand })
  const needs = t(provider === 'azure' ? 'connect.payer.needsResource' : 'connect.payer.needsAccount', { brand })
  const body = t('connect.payer.mailBody', { needs, steps: listed.join('\n\n') })
  // Subject and body are percent-encoded, since a bare "&" or line break in a text would cut the
  // link's query short.
  return (
    <div className="connect-payer">
      <a
        className="button ordinary"
        href={`mailto:?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`}
        onClick={onUse}
      >
        <Icon of={Mail} />
        {t('connect.payer.mail')}
      </a>
      <p className="second-line">{typeset(t('connect.payer.pageComing'))}</p>
    </div>
  )
}
