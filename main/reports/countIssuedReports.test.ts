/*
 * Checks which announcements are admitted for the sites of a small catalog, and how contents are
 * ranked once recorded. Both tests share one in-memory base; admitting records nothing, so the
 * second test starts counting from zero.
 */
import { afterAll, expect, test } from 'vitest'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { largeSite } from '../../core/demo/largeSite.ts'
import { aReport } from '../../core/worksheets/testSite.ts'
import { Base, ENCRYPTION_REFUSED } from '../app/database.ts'
import { admitIssuance, recordIssuance } from './countIssuedReports.ts'

const base = Base.open(':memory:', ENCRYPTION_REFUSED)
afterAll(() => base.close())
/**
 * Report 2 is a draft and report 3 does not exist; both must be refused with the same code.
 */
const reports = [aReport(2, { status: 'draft' }), aReport(1, { status: 'issued', integrityHash: 'h' })]
base.putDoc('state', 'parc', 'parc', { ...largeSite({ pieces: 4, length: 10, actions: 1, journal: 0 }), reports })
const site: CatalogEntry = { id: 'parc', name: 'Parc', code: 'PAR', dir: '/sites/Parc', createdAt: '' }
const catalog = [site, { ...site, id: 'example', tutorial: true as const }]

// The tutorial site passes with the folder "/" because rehearsals are decided before folders are
// compared. An id of 121 characters is one too long.
test.each([
  [{ dir: '/sites/./Parc/' }, { identity: { siteId: 'parc', reportId: 'cr-1', contentHash: 'h' } }],
  [{ reportId: 'cr/1' }, { code: 'invalid_request' }],
  [{ siteId: 'x'.repeat(121) }, { code: 'invalid_request' }],
  [{ siteId: 'kpr' }, { verdict: 'rehearsal' }],
  [{ siteId: 'example', dir: '/' }, { verdict: 'rehearsal' }],
  [{ siteId: 'gare' }, { code: 'chantier_inconnu' }],
  [{ dir: '/sites/Gare' }, { code: 'chemin_non_autorise' }],
  [{ reportId: 'cr-2' }, { code: 'compte_rendu_inconnu' }],
  [{ reportId: 'cr-3' }, { code: 'compte_rendu_inconnu' }],
])('an announcement with %o', (parts, verdict) => {
  const announcement = { siteId: 'parc', reportId: 'cr-1', dir: '/sites/Parc', ...parts }
  expect(admitIssuance(base, catalog, announcement)).toMatchObject(verdict)
})

test('each content of a report is counted once', () => {
  // The second 'a' keeps its rank of 1 while the count stays at 2. A missing hash counts as a
  // content of its own and comes third.
  const answers = ['a', 'b', 'a', null].map((contentHash) =>
    recordIssuance(base, { siteId: 's', reportId: 'r', contentHash }),
  )
  expect(answers.map(({ ordinal, count, fresh }) => [ordinal, count, fresh])).toEqual([
    ['first', 1, true],
    ['second', 2, true],
    ['first', 2, false],
    ['later', 3, true],
  ])
})
