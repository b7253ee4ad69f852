import { Plus, X } from 'lucide-react'
import { Fragment, useMemo, useState } from 'react'
import { unreachableFirms } from '../../core/register/firmOfAction.ts'
import type { Writer } from '../../core/register/whoHasWritten.ts'
import type { ActionEntry, Stakeholder } from '../../core/siteRecords.ts'
import { Button } from '../look/Button.tsx'
import { Icon } from '../look/Icon.tsx'
import { typeset } from '../look/typeset.tsx'
import { openFirm } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { usePeople } from '../store/register/usePeople.ts'
import {
  otherReaders,
  sendReportsTo,
  sendReportsToWriter,
  unusableAddresses,
} from '../store/reports/reportRecipients.ts'
import { useDesk } from '../store/state.ts'
import { AddressOffers } from '../views/shared/AddressOffers.tsx'
import './Recipients.css'

/** Where a draft says whom it won't reach. */
export const OTHER_READERS = 'draft-readers'

interface RecipientsProps {
  of: Stakeholder[]
  /** Some of them can still be taken off. */
  undecided?: boolean
}

/** Whom the report will go to. */
export function Recipients({ of: recipients, undecided }: RecipientsProps) {
  const t = useText()
  const unusable = useDesk((state) => unusableAddresses(state).join(' · '))
  return (
    <div className="second-line report-recipients">
      {recipients.length > 0 && <Readers of={recipients} undecided={undecided} />}
      {unusable && (
        <p className="report-wanting">{typeset(t('report.gate.unusableAddress', { addresses: unusable }))}</p>
      )}
    </div>
  )
}

/** One line, which opens onto all of them. */
function Readers({ of: readers, undecided }: RecipientsProps) {
  const t = useText()
  const [open, setOpen] = useState(false)
  const count = t('report.recipient', { count: readers.length })
  const emails = readers.map(({ email }) => email).join(', ')
  return (
    <details onToggle={({ currentTarget }) => setOpen(currentTarget.open)}>
      <summary className="cut">
        {open ? t('report.gate.toRecipients', { recipients: count }) : t('report.gate.to', { emails })}
      </summary>
      {open && (
        <ul>
          {readers.map(({ id, company, email, receives }) => (
            <li key={id}>
              <span>{[company, email].filter(Boolean).join(' · ')}</span>
              {undecided && receives === 'reports' && (
                <Answer email={email} yes={false} onAnswer={() => sendReportsTo([id], false)} />
              )}
            </li>
          ))}
        </ul>
      )}
    </details>
  )
}

/** The firms that have to act and that no report reaches, with the actions that this one opens. */
export function useUnreachableFirms(opening: readonly ActionEntry[]): string[] {
  const people = usePeople()
  const actions = useDesk((state) => state.actions)
  return useMemo(
    () => unreachableFirms(people, [...actions.filter(({ status }) => status === 'open'), ...opening]),
    [people, actions, opening],
  )
}

/** Who has to act and gets no report, and who else could have one. */
export function OtherReaders({ unreachable }: { unreachable: readonly string[] }) {
  const t = useText()
  const people = usePeople()
  const account = useDesk((state) => state.microsoftAccount)
  const { asked, writers } = useMemo(() => otherReaders(people, account), [people, account])
  if (unreachable.length + asked.length + writers.length === 0) return null
  return (
    <div className="second-line report-others" id={OTHER_READERS} tabIndex={-1}>
      {unreachable.length > 0 && (
        <>
          <p className="report-wanting">
            {typeset(t('report.gate.noAddress', { firms: '' }))}
            {unreachable.map((company, at) => (
              <Fragment key={company}>
                {at > 0 && ', '}
                <Button kind="link" onClick={() => openFirm(company)}>
                  {company}
                </Button>
              </Fragment>
            ))}
          </p>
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
    </div>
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
