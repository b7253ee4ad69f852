import { Plus, X } from 'lucide-react'
import type { Stakeholder } from '../../core/records.ts'
import { Button } from '../look/Button.tsx'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { type Senders, sendersOf, sendReportsTo, unusableAddresses } from '../store/reports/recipients.ts'
import { useDemo } from '../store/state.ts'

interface RecipientsProps {
  /** Whom the report will go to. */
  of: Stakeholder[]
  /** Those who have only written to the site can be added here, and taken off again. */
  offering?: boolean
}

export function Recipients({ of: recipients, offering }: RecipientsProps) {
  const t = useText()
  const state = useDemo((now) => now)
  const unusable = unusableAddresses(state)
  const senders = offering && sendersOf(state)
  const [before, after] = t('report.gate.to', { emails: '|' }).split('|')
  return (
    <div className="second-line report-recipients">
      {recipients.length > 0 && (
        <p title={recipients.map(({ company, email }) => `${company} <${email}>`).join('\n')}>
          {before}
          {recipients.map((recipient, index) => (
            <span key={recipient.id}>
              {index > 0 && ', '}
              {recipient.email}
              {senders && senders.added.includes(recipient) && <Answer of={recipient} yes={false} />}
            </span>
          ))}
          {after}
        </p>
      )}
      {unusable.length > 0 && (
        <p className="report-wanting">
          {typeset(t('report.gate.unusableAddress', { addresses: unusable.join(' · ') }))}
        </p>
      )}
      {senders && <Offers {...senders} />}
    </div>
  )
}

/** Whoever writes to a site is one of its people, an advertiser too. What the user answers here is remembered. */
function Offers({ owners, others, declined }: Senders) {
  const t = useText()
  const addOwners = () =>
    sendReportsTo(
      owners.map(({ id }) => id),
      true,
    )
  return (
    <>
      {owners.length + others.length > 0 && <p className="report-wanting">{typeset(t('report.gate.onlySenders'))}</p>}
      {owners.length > 0 && (
        <p className="report-senders">
          <span>{typeset(t('report.gate.ownerSenders'))}</span>
          {owners.map((sender) => (
            <Offer key={sender.id} {...sender} />
          ))}
          <Button kind="link" onClick={addOwners}>
            {t('report.gate.addOwners')}
          </Button>
        </p>
      )}
      {others.length > 0 && (
        <p className="report-senders">
          {others.map((sender) => (
            <Offer key={sender.id} {...sender} />
          ))}
        </p>
      )}
      {declined.length > 0 && (
        <details>
          <summary>{t('report.gate.declinedSenders', { count: declined.length })}</summary>
          <p className="report-senders">
            {declined.map((sender) => (
              <Offer key={sender.id} {...sender} />
            ))}
          </p>
        </details>
      )}
    </>
  )
}

function Offer(sender: Stakeholder) {
  const { company, contact, email, getsReports } = sender
  return (
    <span title={[contact, company].filter(Boolean).join(' · ')}>
      {email}
      <Answer of={sender} yes />
      {getsReports === undefined && <Answer of={sender} yes={false} />}
    </span>
  )
}

function Answer({ of: { id, email }, yes }: { of: Stakeholder; yes: boolean }) {
  const t = useText()
  const label = t(yes ? 'report.gate.addSender' : 'report.gate.declineSender', { email })
  return (
    <button
      type="button"
      className="report-answer"
      aria-label={label}
      title={label}
      onClick={() => sendReportsTo([id], yes)}
    >
      <Icon of={yes ? Plus : X} size={14} />
    </button>
  )
}
