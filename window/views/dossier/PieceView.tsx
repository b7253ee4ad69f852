import { ArrowLeft, Check, CircleDashed, ExternalLink, FolderOpen } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatTime } from '../../../core/dates.ts'
import { isOutOfReach } from '../../../core/outOfReach.ts'
import type { ActionView, Commitment, Piece } from '../../../core/siteRecords.ts'
import { isPromise } from '../../../core/register/pendingCommitments.ts'
import { formatReportRef } from '../../../core/reports/reportNumbering.ts'
import { piecesOn } from '../../../core/search/search.ts'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Icon } from '../../look/Icon.tsx'
import { Ref, Tag } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { bridge, failureText } from '../../store/bridge.ts'
import { formatDate, formatDateShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { useWaiting } from '../../store/register/usePendingCommitments.ts'
import { useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { integrate } from '../shared/integrateMail.ts'
import { KindTag } from '../shared/KindTag.tsx'
import type { OnAsk } from './dossierNavigation.ts'
import { Section } from './WorksheetPanel.tsx'
import './PieceView.css'

interface PieceViewProps {
  piece: Piece
  pieces: Piece[]
  register: ActionView[]
  onAsk: OnAsk
  onPiece: (id: string) => void
  /** The worksheet that the piece was opened from. */
  back: { ref: string; onClick: () => void } | null
}

/** One piece of the dossier: what it is, what it says, and what one may ask about it. */
export function PieceView({ piece, pieces, register, onAsk, onPiece, back }: PieceViewProps) {
  const t = useText()
  const { kind, text, refs } = piece
  const commitments = piece.commitments?.filter(isPromise) ?? []
  const [about] = refs
  const others = about
    ? piecesOn(pieces, about)
        .filter(({ id }) => id !== piece.id)
        .slice(0, 4)
    : []
  let number = 0
  return (
    <article className="table-pane worksheet piece" aria-labelledby="piece-title">
      <Head piece={piece} back={back} />
      <Section number={++number} title={t(contentTitle(kind))}>
        <PieceText text={text} />
      </Section>
      {commitments.length > 0 && (
        <Section number={++number} title={t('dossier.piece.commitments')}>
          <Commitments piece={piece} commitments={commitments} onAsk={onAsk} />
        </Section>
      )}
      <Section number={++number} title={t('dossier.piece.ask')}>
        <Questions {...{ piece, pieces, register, onAsk }} />
      </Section>
      {about && others.length > 0 && (
        <Section number={++number} title={t('dossier.piece.otherPieces', { ref: about })}>
          {others.map((other) => (
            <Line
              key={other.id}
              of={
                <>
                  <KindTag kind={other.kind} /> {other.ref}
                </>
              }
              side={formatDateShort(other.date)}
              onClick={() => onPiece(other.id)}
            >
              {other.title}
            </Line>
          ))}
        </Section>
      )}
    </article>
  )
}

const LONG_TEXT = 8000

/** A long text is laid out block by block, as it comes into sight. */
function PieceText({ text }: { text: string }) {
  if (text.length <= LONG_TEXT) return <p className="prose piece-text">{typeset(text)}</p>
  return (
    <div className="prose piece-text long">
      {blocksOf(text).map((block, i) => (
        <p key={i}>{block}</p>
      ))}
    </div>
  )
}

/** Cuts a text at the first line or sentence that ends after every 2000 characters. */
function blocksOf(text: string): string[] {
  return text.match(/[^]{2000}[^]*?(?:\n|[.!?] )|[^]+$/g) ?? []
}

function contentTitle(kind: Piece['kind']) {
  if (kind === 'email') return 'dossier.piece.message'
  return kind === 'report' ? 'dossier.piece.summaryDecisions' : 'dossier.piece.indexedContent'
}

function Head({ piece, back }: Pick<PieceViewProps, 'piece' | 'back'>) {
  const t = useText()
  const { kind, ref, date, title, author, meta, file, href } = piece
  const day = formatDate(date.slice(0, 10))
  return (
    <header className="worksheet-head">
      {back && (
        <Button
          kind="link"
          className="piece-back"
          icon={ArrowLeft}
          title={t('dossier.piece.escape')}
          onClick={back.onClick}
        >
          {t('dossier.piece.backToWorksheet', { ref: back.ref })}
        </Button>
      )}
      <p className="worksheet-eyebrow">
        <span>
          <KindTag kind={kind} /> {t(`labels.pieceKind.${kind}`)}
        </span>
        <span>{`${ref} · ${date.length > 10 ? `${day} ${formatTime(date)}` : day}`}</span>
      </p>
      {kind !== 'email' && <p className="piece-provenance">{typeset(t('dossier.piece.provenance'))}</p>}
      <h1 className="worksheet-title" id="piece-title">
        {typeset(title)}
      </h1>
      <p className="worksheet-question">
        {typeset([author, meta].filter(Boolean).join(' · '))}
        {file && (
          <>
            {' · '}
            <span className="file-name">{file}</span>
          </>
        )}
      </p>
      {href && bridge().native && /^(?:[a-z]:[\\/]|\/)/i.test(href) && (
        <div className="piece-file">
          <Button small icon={ExternalLink} onClick={() => void openFile(href, t)}>
            {t('dossier.piece.openFile')}
          </Button>
          <Button small icon={FolderOpen} onClick={() => void revealFile(href, t)}>
            {t('dossier.piece.revealFile')}
          </Button>
        </div>
      )}
    </header>
  )
}

async function openFile(href: string, t: Translate): Promise<void> {
  const refusal = await bridge()
    .openFile(href)
    .catch((error) => whyNot(error, t))
  if (refusal) toast(t('dossier.piece.fileNotOpened'), refusal)
}

async function revealFile(href: string, t: Translate): Promise<void> {
  try {
    await bridge().reveal(href)
  } catch (error) {
    toast(t('dossier.piece.fileNotRevealed'), whyNot(error, t))
  }
}

function whyNot(error: unknown, t: Translate): string {
  return t(isOutOfReach(failureText(error)) ? 'common.gone' : 'dossier.piece.outsideFolder')
}

function Commitments({ piece, commitments, onAsk }: { piece: Piece; commitments: Commitment[]; onAsk: OnAsk }) {
  const t = useText()
  const { id, kind, commitmentsProcessed } = piece
  const inMailbox = useDesk((state) => kind === 'email' && state.emails.some((email) => email.id === id))
  const waiting = useWaiting(commitments)
  const waits = (commitment: Commitment) =>
    inMailbox ? !commitmentsProcessed && !commitment.processed : waiting(commitment)
  return (
    <>
      <ul className="piece-commitments">
        {commitments.map((commitment, i) => {
          const { description, actionRef, deadline, tradeCode } = commitment
          return (
            <li key={i} className={classes(!waits(commitment) && 'done')}>
              <Icon of={waits(commitment) ? CircleDashed : Check} />
              <p>
                {typeset(description)}
                {actionRef && (
                  <>
                    {' — '}
                    <Ref onClick={() => onAsk(actionRef)}>{actionRef}</Ref>
                  </>
                )}
                {deadline && ` · ${formatDateShort(deadline)}`}
                {tradeCode && (
                  <>
                    {' '}
                    <Tag>{tradeCode}</Tag>
                  </>
                )}
              </p>
            </li>
          )
        })}
      </ul>
      {commitments.some(waits) && (
        <p className="piece-integrate">
          {inMailbox ? (
            <Button onClick={() => integrate(id)}>{t('inbox.integrate')}</Button>
          ) : (
            <Button onClick={() => onAsk(t('dossier.ask.workflowQuestion.delta'), 'delta')}>{t('inbox.review')}</Button>
          )}
          <span>{typeset(t(inMailbox ? 'dossier.piece.orLetProposeHint' : 'dossier.piece.commitmentsHint'))}</span>
        </p>
      )}
    </>
  )
}

function Questions({
  piece,
  pieces,
  register,
  onAsk,
}: Pick<PieceViewProps, 'piece' | 'pieces' | 'register' | 'onAsk'>) {
  const t = useText()
  const { ref, refs } = piece
  const previous = previousReport(piece, pieces)
  return (
    <>
      {register
        .filter((action) => refs.includes(action.ref))
        .map((action) => (
          <Line key={action.ref} of={action.ref} onClick={() => onAsk(action.ref)}>
            {t('dossier.piece.askAboutAction', { ref: action.ref, description: action.description })}
          </Line>
        ))}
      {previous && (
        <Line
          of={previous.ref}
          onClick={() =>
            onAsk(t('dossier.piece.compareQuestion', { a: previous.number, b: previous.number + 1 }), 'compare')
          }
        >
          {t('dossier.piece.compareWithPrevious')}
        </Line>
      )}
      <Line of={ref} onClick={() => onAsk(t('dossier.ask.workflowQuestion.inconsistencies'), 'inconsistencies')}>
        {t('dossier.piece.checkConsistency')}
      </Line>
    </>
  )
}

/** The report before this one, if the dossier holds it. */
export function previousReport(
  { kind, ref }: Pick<Piece, 'kind' | 'ref'>,
  pieces: readonly Pick<Piece, 'kind' | 'ref'>[],
): { ref: string; number: number } | null {
  const [code = '', digits = ''] = ref.split('-')
  const number = Number.parseInt(digits, 10) - 1
  if (kind !== 'report' || !(number >= 1)) return null
  const wanted = formatReportRef(code, number)
  return pieces.some((piece) => piece.kind === 'report' && piece.ref === wanted) ? { ref: wanted, number } : null
}

interface LineProps {
  /** The reference in front. */
  of: ReactNode
  side?: string
  onClick: () => void
  children: string
}

function Line({ of: ref, side, onClick, children }: LineProps) {
  return (
    <button type="button" className="piece-line" onClick={onClick}>
      <span className="piece-line-ref">{ref}</span>
      <span>{typeset(children)}</span>
      <span className="second-line">{side}</span>
    </button>
  )
}
