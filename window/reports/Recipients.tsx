import { X } from 'lucide-react'
import type { Stakeholder } from '../../core/records.ts'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { removeStakeholder } from '../store/register/stakeholders.ts'
import { isOnlyASender } from '../store/reports/issuing.ts'

/** Whom the report will go to. Those who were never named by the user stand apart, and can be taken off here. */
export function Recipients({ of: recipients }: { of: Stakeholder[] }) {
  const t = useText()
  const senders = recipients.filter(isOnlyASender)
  const named = recipients.filter((recipient) => !senders.includes(recipient))
  return (
    <div className="second-line" title={recipients.map(({ company, email }) => `${company} <${email}>`).join('\n')}>
      {named.length > 0 && <p>{t('report.gate.to', { emails: named.map(({ email }) => email).join(', ') })}</p>}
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
