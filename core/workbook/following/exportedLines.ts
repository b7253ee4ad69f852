import type { RegisterRow, WorkbookList } from '../../intakeRecords.ts'
import { continuedLines, type Line } from '../../register/continuedLines.ts'

/** What tells an action of the register from another one. */
export type RegisterLine = Pick<Line, 'ref' | 'description' | 'owner'>

/** The lines of an export that the register doesn't hold: an action may have other words or another firm since. */
export function newToRegister({ rows }: WorkbookList, register: readonly RegisterLine[]): RegisterRow[] {
  const plain = ({ description, owner }: RegisterLine) => ({ ref: '', description, owner })
  const bySaid = continuedLines(rows.map(plain), register.map(plain), { reworded: false, anyFirm: true })
  const byNumber = continuedLines(rows, register)
  return rows.filter(({ ref }, at) => bySaid[at] === undefined && (!ref || register[byNumber[at] ?? -1]?.ref !== ref))
}
