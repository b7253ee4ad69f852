/*
 * Draws one version of a worksheet for reading, with its sections, its proposals and the citations
 * they rest on. Version sends the text of blocks and proposals through withMarks, which turns
 * bracketed numbers into citation marks, and Citations lists the sources under the same numbers.
 * The marks that tell how a section changed are optional and are matched to the sections by
 * position alone.
 */
import { Fragment, type ReactNode } from 'react'
import type { Piece } from '../../core/siteRecords.ts'
import type { Worksheet, WorksheetCitation, WorksheetProposal } from '../../core/worksheetRecords.ts'
import type { Translate } from '../../locales/text.ts'
import { Tag } from '../look/Tag.tsx'
import { typeset } from '../look/typeset.tsx'
import { formatDateShort } from '../store/interfaceDates.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { blockText, type SectionChange } from './compareWorksheets.ts'
import './ComparedWorksheet.css'

interface ComparedWorksheetProps {
  title: string
  worksheet: Worksheet
  pieces: Piece[]
  /** One for each section, in their order. */
  marks?: SectionChange[]
}

/**
 * The literal types kept by "as const" let the translation function check these keys.
 */
const MARKS = {
  unchanged: 'connect.proof.sectionUnchanged',
  rewritten: 'connect.proof.sectionRewritten',
  added: 'connect.proof.sectionAdded',
  removed: 'connect.proof.sectionRemoved',
} as const

/** A worksheet only to be read: nothing in it opens, and nothing can be validated. */
export function Version({ title, worksheet, pieces, marks = [] }: ComparedWorksheetProps) {
  // Sections are numbered by their place, and a number written in the title is dropped: "3.
  // Façade" in first position is drawn as 01 and "Façade".
  const t = useText()
  return (
    <article className="proof-version" aria-label={title}>
      <p className="over-title">{title}</p>
      <h3 className="section-title">{typeset(worksheet.title)}</h3>
      {worksheet.sections.map((section, index) => (
        <section key={index}>
          <h4>
            <span className="proof-number">{String(index + 1).padStart(2, '0')}</span>
            <span>{typeset(section.title.replace(/^\d+\.\s*/, ''))}</span>
            {marks[index] && <Tag>{t(MARKS[marks[index].kind])}</Tag>}
          </h4>
          {section.blocks.map((block, position) => (
            <p key={position} className="proof-text">
              {withMarks(blockText(block))}
            </p>
          ))}
        </section>
      ))}
      {worksheet.proposals.length > 0 && (
        <section>
          <h4>{t('connect.proof.proposals')}</h4>
          <ul className="connect-dashes">
            {worksheet.proposals.map((proposal, index) => (
              <li key={index}>{withMarks(proposalText(proposal, t) + proposal.cites.map((n) => `[${n}]`).join(''))}</li>
            ))}
          </ul>
        </section>
      )}
      <section>
        <h4>{t('connect.proof.citations')}</h4>
        <Citations citations={worksheet.citations} pieces={pieces} />
      </section>
    </article>
  )
}

/** "[3]" is drawn as the citation mark that the user knows from the dossier. */
function withMarks(text: string): ReactNode {
  // Each match is either text up to a bracketed number or the rest after the last one. "Fissure
  // [3] vue" gives "Fissure " with mark 3, then " vue", where n is undefined. The s flag lets the
  // dot cross line breaks, which would otherwise be lost from the text.
  return [...text.matchAll(/(.*?)\[(\d+)\]|.+/gs)].map(([rest, words, n], index) => (
    <Fragment key={index}>{n ? typeset(words ?? '', <span className="cite-mark">{n}</span>) : typeset(rest)}</Fragment>
  ))
}

function Citations({ citations, pieces }: { citations: WorksheetCitation[]; pieces: Piece[] }) {
  const t = useText()
  return citations.map(({ n, pieceId, excerpts }) => {
    // A citation may name a piece that is not in the list. Its identifier is then shown in place
    // of the reference and title.
    const piece = pieces.find(({ id }) => id === pieceId)
    return (
      <details key={n}>
        <summary>
          [{n}] {piece ? `${piece.ref} · ${piece.title}` : pieceId}
        </summary>
        {excerpts.map((excerpt, index) => (
          <p key={index} className="quoted">
            {typeset(`« ${excerpt} »`)}
          </p>
        ))}
        {excerpts.length === 0 && <p className="second-line">{t('connect.proof.noExcerpt')}</p>}
      </details>
    )
  })
}

/**
 * There is no default case. Under strict null checks, a new kind of proposal does not compile
 * until it has its sentence here. The citation numbers are not part of the result: Version appends
 * them, as in "[2][5]", before the marks are drawn.
 */
function proposalText(proposal: WorksheetProposal, t: Translate): string {
  switch (proposal.kind) {
    case 'postpone':
      return `${proposal.ref} ${t('dossier.proposal.postponeTo')} ${formatDateShort(proposal.newDeadline)} — ${proposal.reason}`
    case 'close':
      return `${proposal.ref} ${t('dossier.proposal.toClose')} — ${proposal.reason}`
    case 'create': {
      // A new action has no reference to begin with, unlike one that is postponed or closed, so
      // its description, owner and deadline have to identify it.
      const { description, owner, tradeCode, deadline } = proposal
      const due = `${t('dossier.proposal.due')} ${formatDateShort(deadline)}`
      return `${t('dossier.proposal.newAction')} — ${description} · ${owner} (${tradeCode}) · ${due}`
    }
    case 'reminder':
      return `${t('dossier.proposal.to')} ${proposal.toName} (${proposal.company}) — ${proposal.subject}`
    case 'archive':
      return t('dossier.proposal.archiveSheet', { title: proposal.title })
  }
}
