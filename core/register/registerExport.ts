import type { ActionEntry, IsoDay } from '../siteRecords.ts'
import { delaysOf } from './postponedActions.ts'

/** An action as the exported workbook shows it. Each of these has its column in main/reports/exportRegister.ts. */
export interface RegisterExportRow {
  ref: string
  description: string
  tradeCode: string
  owner: string
  deadline?: IsoDay
  status: 'open' | 'closed'
  openedInReport: number
  postponements: number
}

/** The same for the open site and for an archived one. */
export function exportRow(action: ActionEntry): RegisterExportRow {
  const { ref, description, tradeCode, owner, deadline, status, openedInReport } = action
  return {
    ...{ ref, description, tradeCode, owner, status, openedInReport },
    ...(deadline && { deadline }),
    postponements: delaysOf(action).length,
  }
}
