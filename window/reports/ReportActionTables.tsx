/*
 * Draws a report's newly opened actions and its carried-over ones as two five-column tables that
 * share their headings and row component. Each table turns its records into plain strings, dates
 * included, before handing them to Line. That lets memo skip a row whose texts are unchanged, even
 * when the table around it is drawn again.
 */
import { memo } from 'react'
import { formatDateShort } from '../../core/dates.ts'
import type { ActionView, IsoDay, Language } from '../../core/siteRecords.ts'
import { delaysOf } from '../../core/register/postponedActions.ts'
import { translator } from '../../locales/text.ts'
import { typeset } from '../look/typeset.tsx'
import './ReportActionTables.css'

// The two tables of a report's document. They may hold hundreds of rows, and are drawn beside a field that is typed in.

export interface NewActionRow {
  /**
   * Serves as the row's key too, so it must be unique within the table.
   */
  ref: string
  description: string
  owner: string
  trade: string
  deadline?: IsoDay
}

/**
 * memo compares props by identity: the table is skipped only if the caller passes the same rows
 * array again, not an equal copy.
 */
export const NewActionTable = memo(function NewActionTable(props: { rows: NewActionRow[]; language: Language }) {
  const { rows, language } = props
  return (
    <table>
      <Headings last={['colTrade', 'colDeadline']} language={language} />
      <tbody>
        {rows.map(({ ref, description, owner, trade, deadline }) => (
          <Line key={ref} reference={ref} {...{ description, owner }} fourth={trade} fifth={due(deadline, language)} />
        ))}
      </tbody>
    </table>
  )
})

export const CarriedOverTable = memo(function CarriedOverTable(props: { actions: ActionView[]; language: Language }) {
  const { actions, language } = props
  return (
    <table>
      <Headings last={['colDeadline', 'colPostponements']} language={language} />
      <tbody>
        {actions.map((action) => {
          const { id, ref, description, owner, deadline } = action
          // The count of delays is all that is shown: two of them read "×2", none reads "—".
          const { length } = delaysOf(action)
          return (
            <Line
              key={id}
              reference={ref}
              {...{ description, owner }}
              fourth={due(deadline, language)}
              fifth={length > 0 ? `×${length}` : '—'}
            />
          )
        })}
      </tbody>
    </table>
  )
})

type Column = 'colTrade' | 'colDeadline' | 'colPostponements'

/**
 * The first three columns are common to both tables, and last adds the two that differ. Its order
 * must match what the table passes as fourth and fifth.
 */
function Headings({ last, language }: { last: Column[]; language: Language }) {
  const t = translator(language)
  return (
    <thead>
      <tr>
        {(['colRef', 'colAction', 'colOwner', ...last] as const).map((column) => (
          <th key={column} scope="col">
            {t(`report.document.${column}`)}
          </th>
        ))}
      </tr>
    </thead>
  )
}

/**
 * All five cells are strings, which memo compares by value. Passing the action object instead
 * would redraw the row whenever that object was rebuilt.
 */
const Line = memo(function Line(cells: Record<'reference' | 'description' | 'owner' | 'fourth' | 'fifth', string>) {
  return (
    <tr>
      <td>{cells.reference}</td>
      <td>{typeset(cells.description)}</td>
      <td>{cells.owner}</td>
      <td>{cells.fourth}</td>
      <td>{cells.fifth}</td>
    </tr>
  )
})

function due(deadline: IsoDay | undefined, language: Language): string {
  return deadline === undefined ? translator(language)('labels.noDeadline') : formatDateShort(deadline, language)
}
