import { Check } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { codeIn } from '../../../core/failureCodes.ts'
import type { ProposalKind, Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import type { Reminder } from '../../../core/worksheets/remindersOf.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Icon } from '../../look/Icon.tsx'
import { Ref } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useFocusAfter } from '../../look/useFocusAfter.ts'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { plainSentence } from '../../store/explainFailure.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { getState, useDesk, useRegister } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { reminderReader } from '../../store/mail/sendReminder.ts'
import { overtakenBy, REFUSALS, refusalOf } from '../../store/worksheets/outdatedProposals.ts'
import { ignoreProposal, openProposal, validateProposal } from '../../store/worksheets/validateProposals.ts'
import { confirm } from '../../shell/openScreen.ts'
import { CiteMark } from './CiteMark.tsx'
import { Letter, SentLetter } from './ReminderEditor.tsx'
import './ProposalRow.css'

const PROPOSAL_KEY = {
  postpone: 'labels.proposal.postpone',
  close: 'labels.proposal.close',
  create: 'labels.proposal.create',
  reminder: 'labels.proposal.reminder',
  archive: 'labels.proposal.archive',
} as const satisfies Record<ProposalKind, string>

interface ProposalRowProps {
  worksheet: Worksheet
  proposal: WorksheetProposal
}

/** Something that a worksheet would do, and the user's two answers. */
export const ProposalRow = memo(function ProposalRow({ worksheet, proposal }: ProposalRowProps) {
  const t = useText()
  const { kind, status, cites } = proposal
  const open = status === 'proposed'
  const row = useFocusAfter<HTMLDivElement>(open)
  const refusal = useDesk((state) => (open ? refusalOf(state, worksheet, proposal)?.code : undefined))
  const overtaken = useDesk((state) => (open && !refusal ? overtakenBy(state, worksheet, proposal) : ''))
  const advice = refusal ? t(`dossier.proposal.refused.${refusal}`) : overtaken
  const name = nameOf(proposal, t)
  const ignore = (
    <Button small about={name} kind="plain" onClick={() => ignoreProposal(worksheet.id, proposal.id)}>
      {t('dossier.proposal.ignore')}
    </Button>
  )
  return (
    <div
      ref={row}
      className={classes('proposal', kind === 'reminder' && 'letter', !open && 'handled')}
      role="group"
      aria-label={name}
      aria-describedby={open ? undefined : resultId(proposal)}
      tabIndex={open ? undefined : -1}
    >
      <span className="proposal-kind">{t(PROPOSAL_KEY[kind])}</span>
      <p className="proposal-body">
        <Line proposal={proposal} marks={cites.length > 0 && cites.map((n) => <CiteMark key={n} n={n} />)} />
      </p>
      {!open && <Result of={proposal} />}
      {open && kind !== 'reminder' && (
        <div className="proposal-answers">
          <Validate worksheetId={worksheet.id} id={proposal.id} name={name} overtaken={overtaken} />
          {ignore}
        </div>
      )}
      {advice && <p className="proposal-advice">{typeset(advice)}</p>}
      {open && kind === 'reminder' && (
        <Letter worksheetId={worksheet.id} reminder={proposal} name={name}>
          {ignore}
        </Letter>
      )}
      {status === 'sent' && kind === 'reminder' && <SentLetter reminder={proposal} />}
    </div>
  )
})

/** What tells a row's buttons from those of the next one for whoever hears them. */
function nameOf(proposal: WorksheetProposal, t: Translate): string {
  const kind = t(PROPOSAL_KEY[proposal.kind])
  switch (proposal.kind) {
    case 'reminder':
      return `${kind} ${proposal.company}, ${proposal.refs.join(', ')}`
    case 'create':
      return `${kind} ${proposal.description}`
    case 'archive':
      return `${kind} ${proposal.title}`
    case 'close':
    case 'postpone':
      return `${kind} ${proposal.ref}`
  }
}

/** What it would do, in words. The citations stay with the last one. */
function Line({ proposal, marks }: { proposal: WorksheetProposal; marks: ReactNode }): ReactNode {
  const t = useText()
  const register = useRegister()
  switch (proposal.kind) {
    case 'postpone': {
      const { ref, newDeadline, reason } = proposal
      const current = register.find((action) => action.ref === ref)?.deadline
      const moved = current && current !== newDeadline
      return (
        <>
          <Ref>{ref}</Ref> {t('dossier.proposal.postponeTo')} <strong>{formatDateShort(newDeadline)}</strong>
          {moved && ` ${t('dossier.proposal.insteadOf', { date: formatDateShort(current) })}`}
          {typeset(` — ${reason}`, marks)}
        </>
      )
    }
    case 'close':
      return (
        <>
          <Ref>{proposal.ref}</Ref> {typeset(`${t('dossier.proposal.toClose')} — ${proposal.reason}`, marks)}
        </>
      )
    case 'create': {
      const { description, owner, tradeCode, deadline } = proposal
      return (
        <>
          {typeset(`${t('dossier.proposal.newAction')} — ${description} · `)}
          <em>{owner}</em>
          {typeset(` (${tradeCode}) · ${t('dossier.proposal.due')} `)}
          <span className="nowrap">
            <strong>{formatDateShort(deadline)}</strong>
            {marks}
          </span>
        </>
      )
    }
    case 'reminder':
      return <ToReader reminder={proposal} marks={marks} />
    case 'archive':
      return typeset(t('dossier.proposal.archiveSheet', { title: proposal.title }), marks)
  }
}

interface ValidateProps {
  worksheetId: string
  id: string
  name: string
  overtaken: string
}

function Validate({ worksheetId, id, name, overtaken }: ValidateProps) {
  const t = useText()
  const yes = t('dossier.proposal.validate')
  const validate = async (): Promise<void> => {
    if (overtaken && !(await confirm({ title: t('dossier.proposal.overtaken'), text: overtaken, yes }))) return
    tellValidated(worksheetId, id, t)
  }
  return (
    <Button small about={name} onClick={() => void validate()}>
      {yes}
    </Button>
  )
}

function tellValidated(worksheetId: string, proposalId: string, t: Translate): void {
  const result = validateProposal(worksheetId, proposalId)
  if (!result) return
  // What the register refuses is still a proposal.
  const refused = openProposal(getState(), worksheetId, proposalId)
  if (!refused) return toast(t('dossier.proposal.registerUpdated'), result, 'ok')
  const code = codeIn(result)
  const reason = REFUSALS.find((known) => known === code)
  toast(
    t('dossier.proposal.registerUnchanged'),
    reason ? t(`dossier.proposal.refused.${reason}`) : (plainSentence(result) ?? result),
  )
}

function ToReader({ reminder, marks }: { reminder: Reminder; marks: ReactNode }) {
  const t = useText()
  const name = useDesk((state) => reminderReader(state, reminder))
  const { company, subject } = reminder
  return (
    <>
      {t('dossier.proposal.to')} <em>{name}</em>{' '}
      {typeset(`${name === company ? '' : `(${company}) `}— ${subject}`, marks)}
    </>
  )
}

function Result({ of: proposal }: { of: WorksheetProposal }) {
  const t = useText()
  const { status, result } = proposal
  const ignored = status === 'ignored'
  return (
    <p id={resultId(proposal)} className={classes('proposal-result', ignored && 'ignored')}>
      {!ignored && <Icon of={Check} />}
      <span>{result ?? t(ignored ? 'store.proposal.ignored' : 'store.proposal.validated')}</span>
    </p>
  )
}

function resultId({ id }: WorksheetProposal): string {
  return `${id}-resultat`
}
