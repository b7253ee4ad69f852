/*
 * Decides whether an announced report counts as issued, and gives each distinct content a lasting
 * rank. admitIssuance checks the announcement against the catalog and the stored report, and hands
 * back an identity. recordIssuance takes that identity without checking it, so admission has to
 * come first. Ranks follow from the number of documents in 'cr_issued'; if one were removed, a
 * rank could be given twice.
 */
import { resolve } from 'node:path'
import type { CatalogEntry, IssuanceAnnouncement } from '../../bridge/bridgeRecords.ts'
import type { FailureCode } from '../../core/failureCodes.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import type { Base } from '../app/database.ts'
import { storedReport } from './storedReports.ts'

// Each document that was really issued is counted once, among all of this installation's.

interface IssuanceIdentity {
  siteId: string
  reportId: string
  contentHash: string | null
}

interface IssuanceRecord extends IssuanceIdentity {
  rank: number
  at: string
}

type Admission =
  | { verdict: 'refused'; code: FailureCode }
  | { verdict: 'rehearsal' }
  | { verdict: 'counted'; identity: IssuanceIdentity }

export function admitIssuance(base: Base, catalog: CatalogEntry[], announcement: IssuanceAnnouncement): Admission {
  const [siteId, reportId] = [plainId(announcement.siteId), plainId(announcement.reportId)]
  if (!siteId || !reportId || typeof announcement.dir !== 'string') return refused('invalid_request')
  const site = catalog.find(({ id }) => id === siteId)
  // This stands before the checks of site and folder, so a rehearsal needs neither a known site
  // nor a matching folder.
  if (siteId === DEMO_SITE_ID || site?.tutorial) return { verdict: 'rehearsal' }
  if (!site || site.demo) return refused('chantier_inconnu')
  // Both paths are resolved first, so "/sites/./Parc/" matches "/sites/Parc".
  if (!site.dir || resolve(site.dir) !== resolve(announcement.dir)) return refused('chemin_non_autorise')
  const report = storedReport(base, siteId, reportId)
  if (report?.status !== 'issued') return refused('compte_rendu_inconnu')
  const contentHash = typeof report.integrityHash === 'string' ? report.integrityHash : null
  return { verdict: 'counted', identity: { siteId, reportId, contentHash } }
}

function refused(code: FailureCode): Admission {
  return { verdict: 'refused', code }
}

export function recordIssuance(base: Base, identity: IssuanceIdentity, now = new Date()) {
  const key = issuanceKey(identity)
  const count = base.listDocs('cr_issued').length
  const known = base.getDoc<IssuanceRecord>('cr_issued', key)
  // A content that is already known keeps its first rank, beside the count of today: the first of
  // five gives rank 1 and count 5.
  if (known) return { ordinal: ordinalOf(known.rank), count, fresh: false, rank: known.rank }
  const rank = count + 1
  base.putDoc('cr_issued', key, identity.siteId, { ...identity, rank, at: now.toISOString() } satisfies IssuanceRecord)
  return { ordinal: ordinalOf(rank), count: rank, fresh: true, rank }
}

function issuanceKey({ siteId, reportId, contentHash }: IssuanceIdentity): string {
  // A JSON array keeps the three parts apart whatever they contain, where joined texts could run
  // into one another. A null hash and an empty one give the same key.
  return JSON.stringify([siteId, reportId, contentHash ?? ''])
}

function ordinalOf(rank: number): 'first' | 'second' | 'later' {
  if (rank <= 1) return 'first'
  return rank === 2 ? 'second' : 'later'
}

function plainId(value: unknown): string | null {
  // Accepts 1 to 120 characters without slash, backslash or control character, so "cr/1" gives
  // null.
  return typeof value === 'string' && value.length <= 120 && /^[^/\\\p{Cc}]+$/u.test(value) ? value : null
}
