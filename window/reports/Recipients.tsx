import { Plus, X } from 'lucide-react'
import { useMemo } from 'react'
import { unreachableFirms } from '../../core/register/firmInCharge.ts'
import type { Writer } from '../../core/register/whoHasWritten.ts'
import type { ActionEntry, Stakeholder } from '../../core/siteRecords.ts'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { usePeople } from '../store/register/usePeople.ts'
import {
  otherReaders,
  sendReportsTo,
  sendReportsToWriter,
  unusableAddresses,
} from '../store/reports/reportRecipients.ts'
import { useDemo } from '../store/state.ts'
import { AddressOffers } from '../views/shared/AddressOffers.tsx'
import './Recipients.css'

interface RecipientsProps {
  /** Whom the report will go to. */
  of: Stakeholder[]
  /** The actions that it opens. Given while its readers can still be chosen. */
  opening?: readonly ActionEntry[]
}

export function Recipients({ of: recipients, opening }: RecipientsProps) {
  const t = useText()
  const unusable = useDemo((state) => unusableAddresses(state).join(' · '))
  const [before, after] = t('report.gate.to', { emails: '|' }).split('|')
  return (
    <div className="second-line report-recipients">
      {recipients.length > 0 && (
        <p title={recipients.map(({ company, email }) => `${company} <${email}>`).join('\n')}>
          {before}
          {recipients.map(({ id, email, receives }, index) => (
            <span key={id}>
              {index > 0 && ', '}
              {email}
              {opening && receives === 'reports' && (
                <Answer email={email} yes={false} onAnswer={() => sendReportsTo([id], false)} />
              )}
            </span>
          ))}
          {after}
        </p>
      )}
      {unusable && (
        <p className="report-wanting">{typeset(t('report.gate.unusableAddress', { addresses: unusable }))}</p>
      )}
      {opening && <OtherPeople opening={opening} />}
    </div>
  )
}

/** Who has to act and gets no report, and who else could have one. */
function OtherPeople({ opening }: { opening: readonly ActionEntry[] }) {
  const t = useText()
  const people = usePeople()
  const actions = useDemo((state) => state.actions)
  const account = useDemo((state) => state.microsoftAccount)
  const unreachable = useMemo(
    () => unreachableFirms(people, [...actions.filter(({ status }) => status === 'open'), ...opening]),
    [people, actions, opening],
  )
  const { asked, writers } = useMemo(() => otherReaders(people, account), [people, account])
  return (
    <>
      {unreachable.length > 0 && (
        <>
          <p className="report-wanting">{typeset(t('report.gate.noAddress', { firms: unreachable.join(', ') }))}</p>
          <AddressOffers companies={unreachable} />
        </>
      )}
      {asked.length > 0 && (
        <>
          <p className="report-wanting">{typeset(t('report.gate.asked'))}</p>
          <p className="report-senders">
            {asked.map(({ id, company, contact, email }) => (
              <span key={id} title={[contact, company].filter(Boolean).join(' · ')}>
                {email}
                <Answer email={email} yes onAnswer={() => sendReportsTo([id], true)} />
                <Answer email={email} yes={false} onAnswer={() => sendReportsTo([id], false)} />
              </span>
            ))}
          </p>
        </>
      )}
      {writers.length > 0 && <Writers of={writers} />}
    </>
  )
}

function Writers({ of: writers }: { of: Writer[] }) {
  const t = useText()
  return (
    <details>
      <summary>{t('report.gate.writers', { count: writers.length })}</summary>
      <p className="report-senders">
        {writers.map((writer) => (
          <span key={writer.address} title={[writer.name, writer.subject].filter(Boolean).join(' · ')}>
            {writer.address}
            <Answer email={writer.address} yes onAnswer={() => sendReportsToWriter(writer)} />
          </span>
        ))}
      </p>
    </details>
  )
}

function Answer({ email, yes, onAnswer }: { email: string; yes: boolean; onAnswer: () => void }) {
  const t = useText()
  const label = t(yes ? 'report.gate.addSender' : 'report.gate.declineSender', { email })
  return (
    <button type="button" className="report-answer" aria-label={label} title={label} onClick={onAnswer}>
      <Icon of={yes ? Plus : X} size={14} />
    </button>
  )
}
