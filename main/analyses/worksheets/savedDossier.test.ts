/*
 * Saves a generated site in a fresh database, then gives wholeContext a context without its lists
 * and checks that they are filled in from that database.
 */
import { expect, test } from 'vitest'
import { largeSite } from '../../../core/demo/largeSite.ts'
import { deriveActionView } from '../../../core/register/lateOrDueSoon.ts'
import { aPiece, aSite } from '../../../core/worksheets/testSite.ts'
import { freshBase } from '../../app/testing/freshBase.ts'
import { wholeContext } from './savedDossier.ts'

test('the lists that did not travel are the saved ones, the register on the day of the question', async () => {
  const base = freshBase()
  const saved = largeSite({ pieces: 8, length: 100, actions: 4, journal: 0 })
  // Put first among the saved pieces, this mail must come back under offTopic and no longer under
  // pieces.
  const offTopic = aPiece('EM-99', { kind: 'email', aboutSite: 0.02 })
  base.putDoc('state', 'gqu', 'gqu', { ...saved, pieces: [offTopic, ...saved.pieces] })
  // The register is derived from the saved actions with this day, since the store holds actions
  // and not their view.
  const { pieces, reports, register, emails, ...sent } = aSite({ site: saved.site, today: '2027-03-01' })

  expect(wholeContext({ ...sent, reports: [] }, base.path)).toEqual({
    ...sent,
    pieces: saved.pieces,
    offTopic: [offTopic],
    reports: [],
    emails: saved.emails,
    register: saved.actions.map((action) => deriveActionView(action, '2027-03-01')),
  })
  // The reader lets go of the file in its next turn.
  await new Promise((resolve) => setImmediate(resolve))
})
