/*
 * These cases check which mails are left out of a site's context, and which pieces leave with
 * them. The first group starts from a mail judged at 0.02 and the second from an answer to a
 * reminder, which nobody judged unless a row says so. Rows override fields of the same base
 * pieces, and the expected refs list a mail before what it brought. The last test covers the
 * identity of the resulting list, on which lookups kept per list depend.
 */
import { describe, expect, test } from 'vitest'
import { offTopicIn, withoutOffTopic } from './offTopicMails.ts'
import type { Piece } from './siteRecords.ts'
import { anAction, aPiece, aSite } from './worksheets/testSite.ts'

/**
 * The mail and its attachment share this folder, which is what ties them together. "Tilleuls" in
 * the path does not count as naming the site, since only title and text are searched.
 */
const folder = '/chantiers/Tilleuls/Emails/2026-07-13 Vos papiers 3f9a1c'
const mail = aPiece('EM-01', { kind: 'email', aboutSite: 0.02, href: `${folder}/message.eml` })
const attachment = aPiece('NT-01', { href: `${folder}/papiers.pdf` })
const site = { ...aSite().site, name: 'Résidence Les Tilleuls' }

describe('a mail that was judged to be about something else is left out with what came with it', () => {
  // One piece that names the site clears its whole delivery, whether it is the mail or the
  // attachment. The limit is exclusive: 0.02 is below 0.2 and goes, 0.2 itself stays.
  test.each<[string, Partial<Piece>, Partial<Piece>, string[]]>([
    // the mail, its attachment, and which are left out
    ['says nothing of the site', {}, {}, ['EM-01', 'NT-01']],
    ['speaks of another', { text: 'La résidence Les Érables' }, {}, ['EM-01', 'NT-01']],
    ['names the site', { text: 'Bonjour,\nà la résidence « Les Tilleuls »' }, {}, []],
    ['names the site by its code', { title: 'TR: KPR-014, convocation' }, {}, []],
    ['names an action that every register has', { text: 'A-001 est levée', refs: ['A-001'] }, {}, ['EM-01', 'NT-01']],
    ['brought what names the site', {}, { text: 'DOE de la Résidence des Tilleuls' }, []],
    ['left its attachment where the user put it', {}, { href: '/chantiers/Tilleuls/DOE/papiers.pdf' }, ['EM-01']],
    ['is barely about the site', { aboutSite: 0.2 }, {}, []],
    ['was not judged', { aboutSite: undefined }, {}, []],
  ])('%s', (_, inMail, inAttachment, leftOut) => {
    // NT-02 came with no mail and has to stay in every row. The register holds A-001 so that the
    // row citing it shows that an action number clears nothing.
    const pieces = [{ ...mail, ...inMail }, aPiece('NT-02'), { ...attachment, ...inAttachment }]
    const ctx = aSite({ site, pieces, register: [anAction('A-001')] })
    expect(offTopicIn(ctx).map(({ ref }) => ref)).toEqual(leftOut)
    const answering = withoutOffTopic(ctx)
    // Pieces are moved, never lost: what is left out and what remains add up to the three given.
    expect([...answering.pieces, ...(answering.offTopic ?? [])]).toHaveLength(3)
    // A second pass finds nothing more to leave out and hands back the very same context.
    expect(withoutOffTopic(answering)).toBe(answering)
  })
})

describe('an answer to another site’s reminder is left out without a model', () => {
  const beside = (folder: string) => aPiece('NT-02', { href: `/chantiers/Tilleuls/${folder}/PV.pdf` })
  const letter = (title: string) => aPiece('RL-01', { kind: 'reminder', title })
  // Both bear HN, not the code of this site. The double space in the first is deliberate: titles
  // are compared once normalized, so it still matches the answer's subject.
  const [ours, other] = ['HN — Relance A-001 : Poser  les portes', 'HN — Relance A-002 : Peindre'].map(letter)
  const inLot = 'Lot 5/2026-07-13 RE HN 3f9a1c'
  // For these answers the limit is 0.8 instead of 0.2: 0.35 is left out, 0.8 stays. A sent
  // reminder whose title the subject contains keeps the answer, even one judged at 0.02.
  test.each<[string, Partial<Piece>, Piece[], string[]]>([
    // the answer, what else is there, and what is left out
    ['with what it brought', {}, [attachment], ['EM-01', 'NT-01']],
    ['behind what a server adds', { title: '[EXTERNE] TR : HN — Reminder A-001: Fit the doors' }, [], ['EM-01']],
    ['saved by hand', { href: '/chantiers/Tilleuls/Lot 5/RE HN.eml' }, [beside('Lot 5')], ['EM-01']],
    ['filed', { href: `/chantiers/Tilleuls/${inLot}/message.eml` }, [beside(inLot)], ['EM-01', 'NT-02']],
    ['whatever else was sent from here', {}, [other!, letter('Relance')], ['EM-01']],
    ['unless that was sent from here, under the code of then', {}, [ours!], []],
    ['nor then by a model', { aboutSite: 0.02 }, [ours!], []],
    ['unless it bears this site’s code', { title: 'RE: KPR — Relance A-001 : Poser les portes' }, [], []],
    ['unless it names this site too', { text: 'C’est fait. La résidence Les Tilleuls suit.' }, [], []],
    ['unless a model is sure that it is about this site', { aboutSite: 0.8 }, [], []],
    ['where a model is not', { aboutSite: 0.35 }, [], ['EM-01']],
    ['unless somebody worded its subject', { title: 'RE: Lot 3 — Relance A-001 : Poser les portes' }, [], []],
  ])('%s', (_, inMail, others, leftOut) => {
    // The judgement is removed so that the answer counts as 0 unless a row gives it one.
    const { aboutSite: _judged, ...unjudged } = mail
    const answer = { ...unjudged, title: 'RE: HN — Relance A-001 : Poser les portes', text: 'C’est fait.' }
    const ctx = aSite({ site, pieces: [{ ...answer, ...inMail }, ...others] })
    expect(offTopicIn(ctx).map(({ ref }) => ref)).toEqual(leftOut)
  })
})

test('the pieces stay the same list, so that what was looked up in them holds', () => {
  // Only results for frozen lists are remembered. Unfrozen, each call would filter a new array and
  // the last check would fail.
  const pieces = Object.freeze([mail, aPiece('NT-02'), attachment]) as Piece[]
  const answering = () => withoutOffTopic(aSite({ pieces })).pieces
  const before = answering()
  expect(before.map(({ ref }) => ref)).toEqual(['NT-02'])
  expect(answering()).toBe(before)
})
