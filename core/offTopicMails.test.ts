import { describe, expect, test } from 'vitest'
import { offTopicIn, withoutOffTopic } from './offTopicMails.ts'
import type { Piece } from './siteRecords.ts'
import { anAction, aPiece, aSite } from './worksheets/testSite.ts'

const folder = '/chantiers/Tilleuls/Emails/2026-07-13 Vos papiers 3f9a1c'
const mail = aPiece('EM-01', { kind: 'email', aboutSite: 0.02, href: `${folder}/message.eml` })
const attachment = aPiece('NT-01', { href: `${folder}/papiers.pdf` })
const site = { ...aSite().site, name: 'Résidence Les Tilleuls' }

describe('a mail that was judged to be about something else is left out with what came with it', () => {
  test.each<[string, Partial<Piece>, Partial<Piece>, string[]]>([
    // the mail, its attachment, and which are left out
    ['says nothing of the site', {}, {}, ['EM-01', 'NT-01']],
    ['speaks of another', { text: 'La résidence Les Érables' }, {}, ['EM-01', 'NT-01']],
    ['names the site', { text: 'Bonjour,\nà la résidence « Les Tilleuls »' }, {}, []],
    ['names the site by its code', { title: 'TR: KPR-014, convocation' }, {}, []],
    ['names one of its actions', { text: 'A-002 est levée', refs: ['A-002'] }, {}, []],
    ['names what is no action here', { text: 'Facture FA-123', refs: ['FA-123'] }, {}, ['EM-01', 'NT-01']],
    ['was tied to an action by a model', { text: 'C’est fait', refs: ['A-002'] }, {}, ['EM-01', 'NT-01']],
    ['brought what names the site', {}, { text: 'DOE de la Résidence des Tilleuls' }, []],
    ['left its attachment where the user put it', {}, { href: '/chantiers/Tilleuls/DOE/papiers.pdf' }, ['EM-01']],
    ['is barely about the site', { aboutSite: 0.2 }, {}, []],
    ['was not judged', { aboutSite: undefined }, {}, []],
  ])('%s', (_, inMail, inAttachment, leftOut) => {
    const pieces = [{ ...mail, ...inMail }, aPiece('NT-02'), { ...attachment, ...inAttachment }]
    const ctx = aSite({ site, pieces, register: [anAction('A-002')] })
    expect(offTopicIn(ctx).map(({ ref }) => ref)).toEqual(leftOut)
    const answering = withoutOffTopic(ctx)
    expect([...answering.pieces, ...(answering.offTopic ?? [])]).toHaveLength(3)
    expect(withoutOffTopic(answering)).toBe(answering)
  })
})

test('the pieces stay the same list while the register moves, so that what was looked up in them holds', () => {
  const pieces = Object.freeze([mail, aPiece('NT-02'), { ...attachment, text: 'A-002', refs: ['A-002'] }]) as Piece[]
  const answering = (...refs: string[]) =>
    withoutOffTopic(aSite({ pieces, register: refs.map((ref) => anAction(ref)) })).pieces
  const before = answering('A-001')
  expect(before.map(({ ref }) => ref)).toEqual(['NT-02'])
  expect(answering('A-001', 'A-003')).toBe(before)
  expect(answering('A-001', 'A-002').map(({ ref }) => ref)).toEqual(['EM-01', 'NT-02', 'NT-01'])
})
