import { Check } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { MailAccount } from '../../../bridge/bridgeRecords.ts'
import { codeIn } from '../../../core/failureCodes.ts'
import type { ProposalKind, Worksheet, WorksheetProposal } from '../../../core/worksheetRecords.ts'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { Icon } from '../../look/Icon.tsx'
import { Ref } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { plainSentence } from '../../store/explainFailure.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { isOutdated, sendReminder } from '../../store/mail/sendReminder.ts'
import { getState, useDemo, useRegister } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { overtakenBy, REFUSALS, refusalOf } from '../../store/worksheets/outdatedProposals.ts'
import { ignoreProposal, openProposal, validateProposal } from '../../store/worksheets/validateProposals.ts'
import { confirm } from '../../shell/openScreen.ts'
import { CiteMark } from './CiteMark.tsx'
import { type Draft, useDraft } from './reminderDrafts.ts'
import { Address, LetterEditor, SentLetter, useCautions } from './ReminderEditor.tsx'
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
  const [draft, changeDraft] = useDraft(proposal)
  const { kind, status, cites } = proposal
  const open = status === 'proposed'
  const refusal = useDemo((state) => (open ? refusalOf(state, worksheet, proposal)?.code : undefined))
  const overtaken = useDemo((state) => (open && !refusal ? overtakenBy(state, worksheet, proposal) : ''))
  const advice = refusal ? t(`dossier.proposal.refused.${refusal}`) : overtaken
  return (
    <div className={classes('proposal', !open && 'handled')}>
      <span className="proposal-kind">{t(PROPOSAL_KEY[kind])}</span>
      <p className="proposal-body">
        <Line proposal={proposal} marks={cites.length > 0 && cites.map((n) => <CiteMark key={n} n={n} />)} />
        {kind === 'reminder' && open && !draft.open && <Quoted lines={proposal.quoted} />}
      </p>
      {open ? <Answers worksheetId={worksheet.id} {...{ proposal, overtaken, draft }} /> : <Result of={proposal} />}
      {advice && <p className="proposal-way proposal-advice">{typeset(advice)}</p>}
      {kind === 'reminder' && open && (
        <Address worksheetId={worksheet.id} reminder={proposal} draft={draft} onDraft={changeDraft} />
      )}
      {kind === 'reminder' && status === 'sent' && <SentLetter reminder={proposal} />}
      {kind === 'reminder' && open && draft.open && (
        <LetterEditor worksheetId={worksheet.id} id={proposal.id} draft={draft} onDraft={changeDraft} />
      )}
    </div>
  )
})

/** What a folded letter holds up to its reader. */
function Quoted({ lines = [] }: { lines: string[] | undefined }) {
  return lines.map((line) => (
    <span key={line} className="proposal-quoted second-line">
      {typeset(line)}
    </span>
  ))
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
      return (
        <>
          {t('dossier.proposal.to')} <em>{proposal.toName}</em>{' '}
          {typeset(
            `${proposal.toName === proposal.company ? '' : `(${proposal.company}) `}— ${proposal.subject}`,
            marks,
          )}
        </>
      )
    case 'archive':
      return typeset(t('dossier.proposal.archiveSheet', { title: proposal.title }), marks)
  }
}

interface AnswersProps {
  worksheetId: string
  proposal: WorksheetProposal
  overtaken: string
  draft: Draft
}

function Answers({ worksheetId, proposal, overtaken, draft }: AnswersProps) {
  const t = useText()
  const { id, kind } = proposal
  const about = proposal.kind === 'reminder' ? proposal.company : undefined
  const { left, moved } = useCautions(worksheetId, proposal)
  const demo = useDemo((state) => state.mode === 'demo')
  const account = useDemo((state) => state.microsoftAccount)
  const channel = channelWords(demo, account)
  const send = async (): Promise<void> => {
    const text = [left, moved].filter(Boolean).join(' ')
    const asks = text && proposal.kind === 'reminder' && !isOutdated(getState(), proposal)
    const title = t(left ? 'dossier.proposal.again' : 'dossier.proposal.asDrafted')
    if (asks && !(await confirm({ title, text, yes: t(channel.send) }))) return
    const sent = sendReminder(worksheetId, id, { subject: draft.subject, body: draft.body })
    if (sent?.endsWith('action_soldee')) toast(t('store.toast.reminderFailed'), t('dossier.proposal.refused.letter'))
    else if (sent) toast(t(channel.sent), sent, 'ok')
  }
  const validate = async (): Promise<void> => {
    const yes = t('dossier.proposal.validate')
    if (overtaken && !(await confirm({ title: t('dossier.proposal.overtaken'), text: overtaken, yes }))) return
    tellValidated(worksheetId, id, t)
  }
  return (
    <div className="proposal-answers" ref={handOnFocus}>
      {kind === 'reminder' ? (
        <Button small about={about} onClick={() => void send()}>
          {t(channel.send)}
        </Button>
      ) : (
        <Button small onClick={() => void validate()}>
          {t('dossier.proposal.validate')}
        </Button>
      )}
      <Button small about={about} kind="plain" onClick={() => ignoreProposal(worksheetId, id)}>
        {t('dossier.proposal.ignore')}
      </Button>
    </div>
  )
}

/** How the way in which a reminder leaves is called. */
function channelWords(demo: boolean, account: MailAccount | null) {
  if (demo) return { send: 'dossier.proposal.send', sent: 'dossier.proposal.reminderSent' } as const
  if (account) return { send: 'dossier.proposal.sendFromMailbox', sent: 'dossier.proposal.sending' } as const
  return { send: 'dossier.proposal.openInMailClient', sent: 'dossier.proposal.draftOpened' } as const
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

function Result({ of: { status, result } }: { of: WorksheetProposal }) {
  const t = useText()
  const ignored = status === 'ignored'
  return (
    <p className={classes('proposal-result', ignored && 'ignored')} tabIndex={-1}>
      {!ignored && <Icon of={Check} />}
      <span>{result ?? t(ignored ? 'store.proposal.ignored' : 'store.proposal.validated')}</span>
    </p>
  )
}
