import { readDocument, writeDocument } from '../../bridge/recordMarks.ts'
import type { DocumentAnswer } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { isCurrentState, STATE_VERSION } from '../../core/siteState.ts'
import type { Base } from './database.ts'

// Each site's document: the window owns what it says, this part keeps it. One of another version is handed out as it
// stands and never written over.

/** Refuses a site whose stored document is of another version. */
export function requireWritableState(database: Base, siteId: string): void {
  if (database.stateVersion(siteId) === STATE_VERSION || !database.hasDoc('state', siteId)) return
  refuse('state_version_unsupported')
}

export function saveState(database: Base, siteId: string, document: unknown): void {
  requireWritableState(database, siteId)
  requireCurrent(document)
  database.putDoc('state', siteId, siteId, document)
}

/** Stores a document that came without the records that are stored already. */
export function saveSlicedState(database: Base, siteId: string, json: string): DocumentAnswer {
  requireWritableState(database, siteId)
  const sent = readDocument(json)
  requireCurrent(sent)
  return database.transaction(() => {
    const taken = database.records.take(siteId, sent)
    if ('missing' in taken) return taken
    database.putText('state', siteId, siteId, writeDocument(taken.document))
    return { added: taken.added }
  })
}

function requireCurrent(document: unknown): asserts document is object {
  if (!isCurrentState(document)) refuse('state_version_unsupported')
}
