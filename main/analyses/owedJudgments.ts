import type { FileRevision, IndexedFile } from '../../core/intakeRecords.ts'
import { base, isEngineRunning } from '../app/engine.ts'
import { hasUsableRouting } from '../app/storedSettings.ts'
import { forTreatment } from '../models/callModel.ts'

// The files that still wait to be judged, written down with what will be asked about them.

interface OwedJudgment {
  id: string
  siteId: string | null
  revision: FileRevision
  /** Only what the questions show of it. */
  file: IndexedFile
}

const KIND = 'judgment_owed'
/** A folder is read by the hundred files, and each write waits for the disk. */
const GATHER_MS = 1000
/** So many are written at a stretch. */
const LOT = 100

const unwritten = new Map<string, OwedJudgment>()

export function noteOwed({ id, siteId, revision, file }: OwedJudgment): void {
  if (unwritten.size === 0) setTimeout(writeDown, GATHER_MS).unref()
  unwritten.set(id, { id, siteId, revision, file })
}

function writeDown(): void {
  const owed = [...unwritten.values()].slice(0, LOT)
  for (const { id } of owed) unwritten.delete(id)
  if (unwritten.size > 0) setTimeout(writeDown).unref()
  // Without a model nothing is owed: a later pass over the folder brings these files again.
  if (owed.length === 0 || !isEngineRunning() || !hasUsableRouting() || !forTreatment('commitment_extraction')) return
  base().transaction(() => {
    for (const one of owed) base().putDoc(KIND, one.id, one.siteId, one)
  })
}

export function forgetOwed(id: string): void {
  if (!unwritten.delete(id)) base().delDoc(KIND, id)
}

export function owedTo(siteId: string | null): OwedJudgment[] {
  const owed = base().listDocs<OwedJudgment>(KIND)
  return owed.flatMap(({ id, siteId: owner, value }) => (owner === siteId ? { ...value, id } : []))
}
