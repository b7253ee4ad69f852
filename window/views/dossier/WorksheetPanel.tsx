/*
 * Draws a worksheet from head to foot: its title and question, its numbered sections, the
 * proposals that wait for the user, and the button that files it. The panel shares the cited
 * pieces and the callbacks through CitingContext, so that marks and references deep in the text
 * reach them without props. Numbers given to the parts also set the delay at which each one
 * arrives, with the footer last. The head shows the latest worksheet at once, while the body may
 * lag behind when the model changes.
 */
import { Check } from 'lucide-react'
import { type CSSProperties, type ReactNode, useDeferredValue, useMemo, useState } from 'react'
import { formatTime } from '../../../core/dates.ts'
import type { Piece } from '../../../core/siteRecords.ts'
import type { Worksheet } from '../../../core/worksheetRecords.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Icon } from '../../look/Icon.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDateShort } from '../../store/interfaceDates.ts'
import { documentLanguage, useText } from '../../store/interfaceLanguage.ts'
import { useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { archiveWorksheet } from '../../store/worksheets/askQuestion.ts'
import { useFirstRows } from '../shared/firstRows.ts'
import { ListsQuestion } from '../shared/ListsQuestion.tsx'
import { NameMissing } from '../shared/NameMissing.tsx'
import { renderBlock } from './WorksheetText.tsx'
import type { OnCite } from './useCitation.ts'
import { CitingContext } from './CiteMark.tsx'
import { ProposalRow } from './ProposalRow.tsx'
import { ReviewLine } from './ReviewStatus.tsx'
import './WorksheetPanel.css'

interface WorksheetPanelProps {
  worksheet: Worksheet
  pieces: Piece[]
  /** Its parts arrive one after the other. */
  fresh: boolean
  onCite: OnCite
  onAsk: (question: string) => void
}

/** A worksheet: what the dossier answers, where it has it from, and what the user may do with it. */
export function WorksheetPanel({ worksheet: latest, pieces, fresh, onCite, onAsk }: WorksheetPanelProps) {
  const t = useText()
  // A model's version replaces every row at once, and is drawn without holding up the user.
  const earlier = useDeferredValue(latest)
  // Only a change of model is deferred. When both versions come from the same model, as after a
  // proposal changes its status, the latest is used at once, so the user's own actions show
  // without delay.
  const worksheet = earlier.model === latest.model ? latest : earlier
  const language = useDesk((state) => documentLanguage(state.settings))
  // Set when the animation of the footer ends. It takes the arriving class away for as long as
  // this panel lives.
  const [arrived, setArrived] = useState(false)
  const { id, sections, citations, proposals } = worksheet
  // Kept in a memo because each reader of the context redraws when this object changes.
  const citing = useMemo(() => {
    // The pieces are first narrowed to those cited and put under their id, so that each citation
    // is looked up without a search through the dossier.
    const wanted = new Set(citations.map(({ pieceId }) => pieceId))
    const found = new Map(pieces.filter((piece) => wanted.has(piece.id)).map((piece) => [piece.id, piece]))
    const cited = new Map(
      citations.flatMap(({ n, pieceId }) => {
        const piece = found.get(pieceId)
        // A citation whose piece is not in the dossier is left out, so its number has no entry in
        // the map.
        return piece ? [[n, piece] as const] : []
      }),
    )
    return { cited, onCite, onAsk }
  }, [citations, pieces, onCite, onAsk])
  const shown = useFirstRows(proposals)
  // True as well when the firm has no member at all.
  const nameless = useDesk(({ firm }) => !firm.members[0]?.name)
  // The missing name matters only while a reminder still waits; one that is already handled raises
  // no notice.
  const unsigned = nameless && proposals.some(({ kind, status }) => kind === 'reminder' && status === 'proposed')
  // Counted over all the proposals, not over the rows drawn so far, so the number does not depend
  // on shown.
  const pending = proposals.filter(({ status }) => status === 'proposed').length
  // The proposals count as one more part when there are any. Three sections and proposals make 4:
  // the proposals bear number 4, and the footer takes turn 5, after 600 ms.
  const parts = sections.length + (proposals.length > 0 ? 1 : 0)

  // A section's title loses a number of its own, so '2. Delays' becomes 'Delays': Section prints
  // the number itself, and it would stand there twice.
  return (
    <CitingContext value={citing}>
      <article
        className={classes('table-pane', 'worksheet', fresh && !arrived && 'arriving')}
        lang={language}
        aria-labelledby={`${id}-titre`}
      >
        <Head worksheet={latest} />
        {worksheet.workflow === 'reminders' && <ListsQuestion />}
        {sections.map(({ title, blocks }, i) => (
          <Section key={i} number={i + 1} title={title.replace(/^\d+\.\s*/, '')}>
            {blocks.map(renderBlock)}
          </Section>
        ))}
        {proposals.length > 0 && (
          <Section
            number={parts}
            title={t('dossier.worksheet.proposals')}
            side={pending > 0 ? t('dossier.worksheet.pending', { count: pending }) : t('dossier.worksheet.allHandled')}
          >
            {unsigned && <NameMissing text={t('dossier.proposal.unsigned')} />}
            {shown.map((proposal) => (
              <ProposalRow key={proposal.id} worksheet={worksheet} proposal={proposal} />
            ))}
          </Section>
        )}
        <footer className="worksheet-foot" style={turn(parts + 1)} onAnimationEnd={() => setArrived(true)}>
          <p>{typeset(t('dossier.worksheet.footer', { model: modelOf(worksheet) }))}</p>
          <Archive worksheet={worksheet} />
        </footer>
      </article>
    </CitingContext>
  )
}

function Head({ worksheet }: { worksheet: Worksheet }) {
  const t = useText()
  const { id, ref, createdAt, origin, title, subtitle, question, readPieces, citations } = worksheet
  // The date is cut from the moment's first ten characters, while the time is formatted from the
  // whole.
  const eyebrow = t('dossier.worksheet.eyebrow', {
    ref,
    date: formatDateShort(createdAt.slice(0, 10)),
    time: formatTime(createdAt),
  })
  // Both counts are worded first, each with its own plural, and then set into the sentence. The
  // second counts citations, so a piece cited twice counts twice.
  const asked = t('dossier.worksheet.questionLine', {
    question,
    read: t('dossier.worksheet.read', { count: readPieces.length }),
    cited: t('dossier.worksheet.cited', { count: citations.length }),
  })
  // The heading's id has to match the aria-labelledby of the article, which takes its name from
  // it.
  return (
    <header className="worksheet-head">
      <p className="worksheet-eyebrow">
        <span>{origin === 'scheduled' ? `${eyebrow} · ${t('dossier.worksheet.scheduled')}` : eyebrow}</span>
        <span>{t('dossier.worksheet.notAReport')}</span>
      </p>
      <h1 className="worksheet-title" id={`${id}-titre`}>
        {typeset(title)}
      </h1>
      {subtitle && <p className="worksheet-subtitle">{typeset(subtitle)}</p>}
      <div className="worksheet-question">
        <p>{typeset(asked)}</p>
        <ReviewLine worksheet={worksheet} />
      </div>
    </header>
  )
}

interface SectionProps {
  number: number
  title: string
  side?: string
  children: ReactNode
}

/** A numbered part of a worksheet or a piece; the number hangs in the margin. */
export function Section({ number, title, side, children }: SectionProps) {
  // Numbers below ten get a zero in front: 3 is shown as 03, and 12 stays 12.
  return (
    <section className="worksheet-section" style={turn(number)}>
      <header>
        <span className="section-number">{String(number).padStart(2, '0')}</span>
        <h2 className="section-title">{typeset(title)}</h2>
        {side && <span>{side}</span>}
      </header>
      {children}
    </section>
  )
}

/** When a part of a fresh worksheet arrives. */
function turn(number: number): CSSProperties {
  // The first part waits 120 ms and the fourth 480 ms. An element without an animation ignores the
  // delay.
  return { animationDelay: `${number * 120}ms` }
}

function modelOf({ model }: Worksheet): string {
  // The space before the parenthesis belongs to the returned text, so a worksheet without a model
  // to name leaves no gap in the footer.
  return model && model !== 'demo' ? ` (${model})` : ''
}

function Archive({ worksheet: { id, archived } }: { worksheet: Worksheet }) {
  const t = useText()
  // Kept here and not in the store: once a filing is refused, the message takes the place of the
  // button until the panel is drawn anew.
  const [refused, setRefused] = useState(false)
  if (archived) {
    return (
      <span className="worksheet-filed">
        <Icon of={Check} />
        {t('dossier.worksheet.archived')}
      </span>
    )
  }
  if (refused) return <span>{t('dossier.worksheet.archiveFailed')}</span>
  const file = (): void => {
    // A returned value means that the worksheet was filed, and it is passed on to the notice. The
    // button itself gives way only when the worksheet comes back marked as archived.
    const filed = archiveWorksheet(id)
    if (filed) toast(t('dossier.worksheet.archived'), filed, 'ok')
    else setRefused(true)
  }
  return (
    <Button small onClick={file}>
      {t('dossier.worksheet.archive')}
    </Button>
  )
}
