import { Plus, X } from 'lucide-react'
import type { Stakeholder } from '../../core/records.ts'
import { Button } from '../look/Button.tsx'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { sendersOf, sendReportsTo, unusableAddresses } from '../store/reports/recipients.ts'
import { useDemo } from '../store/state.ts'

interface RecipientsProps {
  /** Whom the report will go to. */
  of: Stakeholder[]
  /** Those who have only written to the site can be added here, and taken off again. */
  offering?: boolean
}

export function Recipients({ of: recipients, offering }: RecipientsProps) {
  const t = useText()
  const unusable = unusableAddresses(useDemo((state) => state))
  return (
    <div className="second-line report-recipients">
      {recipients.length > 0 && (
        <p title={recipients.map(({ company, email }) => `${company} <${email}>`).join('\n')}>
          {t('report.gate.to', { emails: recipients.map(({ email }) => email).join(', ') })}
        </p>
      )}
      {unusable.length > 0 && (
        <p className="report-wanting">
          {typeset(t('report.gate.unusableAddress', { addresses: unusable.join(' · ') }))}
        </p>
      )}
      {offering && <Senders />}
    </div>
  )
}

/** Whoever writes to a site is one of its people, an advertiser too. What the user answers here is remembered. */
function Senders() {
  const t = useText()
  const { added, owners, others, declined } = sendersOf(useDemo((state) => state))
  return (
    <>
      {added.length > 0 && (
        <p className="report-senders">
          {typeset(t('report.gate.addedSenders'))}
          {added.map((sender) => (
            <Sender key={sender.id} {...sender} />
          ))}
        </p>
      )}
      {owners.length + others.length > 0 && <p className="report-wanting">{typeset(t('report.gate.onlySenders'))}</p>}
      {owners.length > 0 && (
        <p className="report-senders">
          {typeset(t('report.gate.ownerSenders'))}
          {owners.map((sender) => (
            <Sender key={sender.id} {...sender} />
          ))}
          <Button
            kind="link"
            onClick={() =>
              sendReportsTo(
                owners.map(({ id }) => id),
                true,
              )
            }
          >
            {t('report.gate.addOwners')}
          </Button>
        </p>
      )}
      {others.length > 0 && (
        <p className="report-senders">
          {others.map((sender) => (
            <Sender key={sender.id} {...sender} />
          ))}
        </p>
      )}
      {declined.length > 0 && (
        <details>
          <summary>{t('report.gate.declinedSenders', { count: declined.length })}</summary>
          <p className="report-senders">
            {declined.map((sender) => (
              <Sender key={sender.id} {...sender} />
            ))}
          </p>
        </details>
      )}
    </>
  )
}

function Sender({ id, company, contact, email, getsReports }: Stakeholder) {
  const t = useText()
  const answer = (yes: boolean) => {
    const label = t(yes ? 'report.gate.addSender' : 'report.gate.declineSender', { email })
    return (
      <button type="button" aria-label={label} title={label} onClick={() => sendReportsTo([id], yes)}>
        <Icon of={yes ? Plus : X} size={14} />
      </button>
    )
  }
  return (
    <span title={[contact, company].filter(Boolean).join(' · ')}>
      {email}
      {!getsReports && answer(true)}
      {getsReports !== false && answer(false)}
    </span>
  )
}
