/*
 * Turns the blocks of a worksheet into paragraphs, lists and tables, and their runs into text,
 * stress, citation marks and references. Whatever the block, its runs go through inline, which
 * decides what has to stay together on a line and leaves each single run to Run. Lists and tables
 * draw the rows that useFirstRows gives them, and their parts are memoised so that rows already
 * drawn are not drawn again. References and marks rely on the CitingContext set around the
 * worksheet.
 */
import { type CSSProperties, memo, type ReactNode, use, useMemo } from 'react'
import type { InlineRun, WorksheetBlock } from '../../../core/worksheetRecords.ts'
import { isSourceMark } from '../../../core/worksheets/sourceMarks.ts'
import { ONE_STOP } from '../../look/listArrowKeys.ts'
import { Ref } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { useFirstRows } from '../shared/firstRows.ts'
import { CiteMark, CitingContext } from './CiteMark.tsx'
import { columnWidths, headsOver, type TableLayout, tableLayout, textOf } from './tableLayout.ts'
import './WorksheetText.css'

/** A paragraph, a list, a table or an empty place of a worksheet. */
export function renderBlock(block: WorksheetBlock, key: number): ReactNode {
  switch (block.kind) {
    case 'p':
      return (
        <p key={key} className="prose">
          {inline(block.inline)}
        </p>
      )
    case 'list':
      return <List key={key} items={block.items} />
    case 'table':
      return <Table key={key} heads={block.columns} rows={block.rows} />
    case 'empty':
      return (
        <p key={key} className="prose worksheet-none">
          {typeset(block.text)}
        </p>
      )
    default:
      // A block of an unknown kind draws nothing and leaves the rest of the worksheet standing.
      return null
  }
}

const List = memo(function List({ items }: { items: InlineRun[][] }) {
  const shown = useFirstRows(items)
  return (
    <ul className="worksheet-list" {...ONE_STOP}>
      {shown.map((item, i) => (
        <Item key={i} runs={item} />
      ))}
    </ul>
  )
})

const Item = memo(function Item({ runs }: { runs: InlineRun[] }) {
  return <li className="prose">{inline(runs)}</li>
})

const Table = memo(function Table({ heads, rows }: { heads: string[]; rows: InlineRun[][][] }) {
  const shown = useFirstRows(rows)
  // The heads are completed from the rows: with the single head 'Lot' and a row of three cells,
  // there are three columns, two of them with an empty head.
  const columns = useMemo(() => headsOver(rows, heads), [heads, rows])
  // Worked out from all the rows, not from those shown, so the columns do not shift as more rows
  // appear.
  const layout = useMemo(() => tableLayout(columns, rows), [columns, rows])
  const widths = useMemo(() => columnWidths(columns, rows, layout), [columns, rows, layout])
  // The entries of beside are positions in a row, so the head and the cells have to be drawn from
  // the same list to stay aligned.
  const { beside, widest } = layout
  return (
    <div className="worksheet-table" {...ONE_STOP}>
      <table className={widths && 'long'} style={{ '--columns': widths } as CSSProperties}>
        <thead>
          <tr>
            {beside.map((at) => (
              <th key={at} scope="col" className={at === widest ? 'widest' : undefined}>
                {columns[at]}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {shown.map((row, i) => (
            <TableRow key={i} {...{ row, columns, layout }} />
          ))}
        </tbody>
      </table>
    </div>
  )
})

interface TableRowProps {
  row: InlineRun[][]
  columns: string[]
  layout: TableLayout
}

const TableRow = memo(function TableRow({ row, columns, layout: { beside, below } }: TableRowProps) {
  // A column may be set below the others instead of beside them. A row with nothing to say there
  // gets no second line.
  const hasBelow = below !== undefined && textOf(row[below]) !== ''
  // The second line leaves its first cell empty and spans the others: with four columns beside
  // each other it covers three.
  return (
    <>
      <tr className={hasBelow ? 'row-above' : undefined}>
        {beside.map((at) => (
          <td key={at}>{inline(row[at] ?? [])}</td>
        ))}
      </tr>
      {hasBelow && (
        <tr className="row-below">
          <td />
          <td colSpan={beside.length - 1}>
            <span className="row-below-label">{columns[below]}</span> {inline(row[below]!)}
          </td>
        </tr>
      )}
    </>
  )
})

/** The runs of a text. A citation stays on the line of the word that it follows, and a comma on that of its reference. */
function inline(given: readonly InlineRun[]): ReactNode[] {
  // A copy, because the loop shortens a run once its first sign is drawn; the worksheet itself
  // must not change.
  const runs = [...given]
  const parts: ReactNode[] = []
  for (let i = 0; i < runs.length; i++) {
    const run = runs[i]!
    const next = runs[i + 1]
    // Only a reference followed by text that starts with one of these signs counts. For a
    // reference and then ', due Monday', the sign is the comma.
    const sign = typeof run === 'object' && 'ref' in run && typeof next === 'string' && /^[,.;)]/.exec(next)?.[0]
    if (sign) {
      // The sign is drawn with the reference, so the text that remains for the next turn starts
      // after it.
      runs[i + 1] = next.slice(1)
      parts.push(
        <span key={i} className="nowrap">
          <Run run={run} />
          {sign}
        </span>,
      )
      continue
    }
    const marks: ReactNode[] = []
    // Takes up each citation that follows directly and moves i past it. A text with two citations
    // at 0, 1 and 2 becomes one part with key 2, and the loop goes on at 3.
    for (let next = runs[i + 1]; isCitation(next); next = runs[i + 1]) {
      marks.push(<CiteMark key={i} n={next.cite} />)
      i++
    }
    parts.push(marks.length > 0 ? withMarks(run, marks, i) : <Run key={i} run={run} />)
  }
  return parts
}

/**
 * Counted in characters: a stressed text of 30 still stays on one line with its marks, one of 31
 * may break.
 */
const LONGEST_UNBROKEN = 30

function withMarks(run: InlineRun, marks: ReactNode[], key: number): ReactNode {
  // Plain text may be long, so it is not held on one line; typeset receives the marks along with
  // the words.
  if (typeof run === 'string') return <span key={key}>{typeset(run, marks)}</span>
  // A model may stress a whole sentence, which has to break like any other.
  const stressed = 'em' in run ? run.em : 'strong' in run ? run.strong : ''
  return (
    <span key={key} className={stressed.length > LONGEST_UNBROKEN ? undefined : 'nowrap'}>
      <Run run={run} />
      {marks}
    </span>
  )
}

/**
 * Accepts undefined too, so the loop in inline stops by itself at the end of the runs.
 */
function isCitation(run: InlineRun | undefined): run is { cite: number } {
  return typeof run === 'object' && 'cite' in run
}

function Run({ run }: { run: InlineRun }): ReactNode {
  if (typeof run === 'string') return typeset(run)
  if ('cite' in run) return <CiteMark n={run.cite} />
  if ('ref' in run) return <ActionRef of={run.ref} />
  if ('strong' in run) return <strong>{run.strong}</strong>
  // What is left is emphasis. A run that serves as a source mark gets a class of its own.
  return <em className={isSourceMark(run) ? 'source-mark' : undefined}>{run.em}</em>
}

/** An action's reference; a click asks the dossier about it. */
function ActionRef({ of: ref }: { of: string }) {
  const t = useText()
  // The question goes through the context, so a reference works only inside a worksheet that
  // provides it; what is asked is the bare reference.
  const { onAsk } = use(CitingContext)
  return (
    <Ref title={t('dossier.worksheet.askAbout', { ref })} onClick={() => onAsk(ref)}>
      {ref}
    </Ref>
  )
}
