import { X } from 'lucide-react'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { removeStakeholder } from '../store/register/stakeholders.ts'
import { isOnlyASender, reportRecipients, unusableAddresses } from '../store/reports/issuing.ts'
import { useDemo } from '../store/state.ts'

/** Whom the report will go to. Those who were never named by the user stand apart, and can be taken off here. */
export function Recipients() {
  const t = useText()
  const unusable = unusableAddresses(useDemo((state) => state))
  const recipients = reportRecipients()
  if (recipients.length + unusable.length === 0) return null
  const senders = recipients.filter(isOnlyASender)
  const named = recipients.filter((recipient) => !senders.includes(recipient))
  return (
    <div className="second-line" title={recipients.map(({ company, email }) => `${company} <${email}>`).join('\n')}>
      {named.length > 0 && <p>{t('report.gate.to', { emails: named.map(({ email }) => email).join(', ') })}</p>}
      {unusable.length > 0 && (
        <p className="report-wanting">
          {typeset(t('report.gate.unusableAddress', { addresses: unusable.join(' · ') }))}
        </p>
      )}
      {senders.length > 0 && (
        <p className="report-senders">
          <span className="report-wanting">{typeset(t('report.gate.onlySenders'))}</span>
          {senders.map(({ id, email }) => {
            const label = t('report.gate.removeSender', { email })
            return (
              <span key={id}>
                {email}
                <button type="button" aria-label={label} title={label} onClick={() => removeStakeholder(id)}>
                  <Icon of={X} size={14} />
                </button>
              </span>
            )
          })}
        </p>
      )}
    </div>
  )
}
