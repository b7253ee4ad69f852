import { declaredSize, rebuildArchive, type ArchiveLimits } from './zipArchive.ts'
import { MAX_WORKBOOK_INFLATED, MAX_WORKBOOK_PART } from '../core/fileSizeLimits.ts'

export const WORKBOOK_LIMITS: ArchiveLimits = { maxPart: MAX_WORKBOOK_PART, maxTotal: MAX_WORKBOOK_INFLATED }

/** Parts that say nothing about the values of cells. */
const UNREAD_PARTS =
  /^(?:docProps|customXml|xl\/(?:media|embeddings|drawings|charts|printerSettings|theme|activeX|ctrlProps))\//i

/** A workbook from outside, rebuilt from the parts that hold its cells; one that would exhaust the memory is refused. */
export function sanitizeWorkbook(bytes: Uint8Array, limits: Partial<ArchiveLimits> = {}): Buffer {
  return rebuildArchive(asBuffer(bytes), UNREAD_PARTS, { ...WORKBOOK_LIMITS, ...limits }, 'xl/workbook.xml')
}

/** The size that an archive claims to have once inflated; over the limit it is refused. */
export function assertWorkbookBudget(bytes: Uint8Array, maxTotal = MAX_WORKBOOK_INFLATED): number {
  return declaredSize(asBuffer(bytes), maxTotal)
}

function asBuffer(bytes: Uint8Array): Buffer {
  return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength)
}
