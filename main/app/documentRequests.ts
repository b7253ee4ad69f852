/*
 * Answers the window's requests about a site's document by handing them to the database and to the
 * saving functions. `base()` is called anew in each request, because it throws while no engine
 * runs.
 */
import type { Handlers } from '../../bridge/operations.ts'
import { requireWritableState, saveSlicedState, saveState } from './storeSiteDocument.ts'
import { base } from './engine.ts'

/** What the window asks about a site's document. */
export const documentRequests = {
  loadState: (siteId) => base().getDoc('state', siteId),

  saveState(siteId, document) {
    saveState(base(), siteId, document)
    return true
  },

  deleteState(siteId) {
    requireWritableState(base(), siteId)
    base().delDoc('state', siteId)
    return true
  },

  openDocument: (siteId) => base().getText('state', siteId),

  readRecords: (siteId, numbers) => base().records.read(siteId, numbers),

  // One transaction for the whole list: if one record fails, none is kept.
  addRecords(siteId, records) {
    requireWritableState(base(), siteId)
    return base().transaction(() => records.map((json) => base().records.add(siteId, json)))
  },

  saveDocument: (siteId, json) => saveSlicedState(base(), siteId, json),
} satisfies Partial<Handlers>
