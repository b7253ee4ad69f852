/*
 * Pins down which commitments, read in mails and notes, still wait for the user's answer. The
 * first tables start from one promise in one mail and change a single circumstance at a time: the
 * register, the meetings since, or a later mail. The rest covers promises that turn out to concern
 * an action already open, two copies of one mail, and pieces or mailbox e-mails that were handled
 * before. Deadlines are counted from today, while mails and meetings have fixed dates, so the
 * order of the two matters in many cases.
 */
import { describe, expect, test } from 'vitest'
import type { ActionEntry, Commitment, MailboxEmail, Piece, Report } from '../siteRecords.ts'
import { aCommitment, anAction, aPiece, aReport, aSite, inDays } from '../worksheets/testSite.ts'
import { pendingCommitments } from './pendingCommitments.ts'

// Today is 15 July 2026. On Monday the 13th at 10:00 Paul Petit wrote that A-001, due yesterday, comes in ten days.
const monday = '2026-07-13T10:00:00'
/**
 * The promised day is 25 July, against a deadline of 14 July in the register.
 */
const promise = aCommitment({ disposition: 'postpone-deadline', actionRef: 'A-001', deadline: inDays(10) })
const done = aCommitment({ disposition: 'close-action', actionRef: 'A-001' })
const something = aCommitment({ deadline: inDays(-1) })

/**
 * What differs from the plain case. With nothing given, the promise is unanswered and the action
 * open, so one commitment waits.
 */
interface Facts {
  said?: Partial<Commitment>
  action?: Partial<ActionEntry>
  reports?: Report[]
  later?: Piece[]
}

/**
 * Counts only what is pending from Monday's mail, by identity, so promises that the later pieces
 * make themselves don't blur the result. The later pieces stand first in the list, though the mail
 * is older.
 */
function waiting({ said, action = {}, reports = [], later = [] }: Facts): number {
  const mail = aPiece('EM-01', { kind: 'email', date: monday, commitments: [{ ...promise, ...said }] })
  const register = [anAction('A-001', { deadline: inDays(-1), ...action })]
  const pending = pendingCommitments(aSite({ pieces: [...later, mail], register, reports }))
  return pending.filter(({ piece }) => piece === mail).length
}

/**
 * A postponement that the user made between meetings. It holds the day that was given up, not the
 * new one: that is found in the next postponement, or in the action's deadline after the last.
 */
const byHand = (at: string, previousDeadline = inDays(-1)) =>
  ({ report: 1, afterReport: true, at, previousDeadline }) as const
/**
 * Monday's mail falls between the two: only the second meeting can have answered it.
 */
const meetings = [aReport(1, { date: '2026-07-07' }), aReport(2, { date: '2026-07-14' })]

// A new day is settled once the register has had it after the mail. Set by hand at 11:00, an hour
// after the mail, the 25th shows as the previous deadline of the next move, so nothing waits.
// Given up at 09:00, an hour before the mail, it is a fresh promise and waits. A meeting settles
// it by naming a day, even the old one, but not by carrying the action over without any. Something
// done waits until the action is closed.
test.each<[string, Facts, number]>([
  ['a new day, unanswered', {}, 1],
  ['a new day that the user has answered', { said: { processed: true } }, 0],
  ['a new day that a check denies', { said: { verified: 0.02 } }, 0],
  ['a new day that has passed', { said: { deadline: inDays(-1) }, action: { deadline: inDays(-20) } }, 0],
  ['a new day for an action of which the register knows nothing', { said: { actionRef: 'A-009' } }, 0],
  ['a delay without a day', { said: { deadline: undefined } }, 0],
  ['a new day that the register has', { action: { deadline: inDays(10) } }, 0],
  ['a new day for an action that is closed', { action: { status: 'closed' } }, 0],
  [
    'a new day that was set by hand, and moved again',
    {
      action: {
        deadline: inDays(20),
        postponements: [byHand('2026-07-13T11:00:00'), byHand('2026-07-14T09:00:00', inDays(10))],
      },
    },
    0,
  ],
  [
    'a day that the register had given up before the firm came back to it',
    { action: { deadline: inDays(20), postponements: [byHand('2026-07-13T09:00:00', inDays(10))] } },
    1,
  ],
  [
    'a new day, and a meeting has set another since',
    {
      reports: meetings,
      action: { deadline: inDays(20), postponements: [{ report: 2, previousDeadline: inDays(-1) }] },
    },
    0,
  ],
  ['a new day, and a meeting has kept the old one since', { reports: meetings, action: { dayNamedInReport: 2 } }, 0],
  [
    'a new day, and a meeting has carried the action over without any',
    { reports: meetings, action: { postponements: [{ report: 2, previousDeadline: inDays(-1) }] } },
    1,
  ],
  ['a new day, and the last meeting was before it', { reports: meetings, action: { dayNamedInReport: 1 } }, 1],
  [
    'something done, whatever a meeting has said since',
    { said: done, reports: meetings, action: { dayNamedInReport: 2 } },
    1,
  ],
  ['something done, and closed by hand', { said: done, action: { status: 'closed' } }, 0],
  ['something new whose day has passed', { said: { ...something, actionRef: undefined } }, 1],
])('%s', (_, facts, expected) => {
  expect(waiting(facts)).toBe(expected)
})

// The action is due in three days and the promise names ten, so the new action turns into a
// postponement of A-001. The same day, or none, adds nothing to the register. Another owner or
// other words keep it a new action.
test.each<[string, Partial<Commitment>, object[]]>([
  ['for another day', {}, [{ disposition: 'postpone-deadline', actionRef: 'A-001', deadline: inDays(10) }]],
  ['for the day that it has', { deadline: inDays(3) }, []],
  ['without a day', { deadline: undefined }, []],
  ['by another firm', { owner: 'Rozec' }, [{ disposition: 'new-action', owner: 'Rozec' }]],
  ['in other words', { description: 'Poser la porte' }, [{ disposition: 'new-action' }]],
])('what was promised as something new is an action, once that is open in the same words: %s', (_, said, expected) => {
  const action = anAction('A-001', { deadline: inDays(3) })
  const commitments = [aCommitment({ description: action.description, deadline: inDays(10), ...said })]
  const site = aSite({ pieces: [aPiece('EM-01', { commitments })], register: [action] })
  const pending = pendingCommitments(site)
  expect(pending.map(({ commitment }) => commitment)).toMatchObject(expected)
  // What the piece said must stay within reach after such a change: asRead holds it, and where
  // that is absent, the commitment itself is what was read.
  expect(pending.map(({ commitment, asRead = commitment }) => asRead)).toEqual(expected.map(() => commitments[0]))
})

/**
 * Tuesday at 08:00, 22 hours after Monday's mail.
 */
const next = { kind: 'email', date: '2026-07-14T08:00:00' } as const
const another = { ...promise, deadline: inDays(14) }

// Later word replaces the promise even if the user has ignored it, since the firm has still
// changed its mind. It must come from the same owner, about the same action and this site, and not
// be denied by a check. The date decides, not the place in the list.
test.each<[string, Partial<Piece>, number]>([
  ['the same firm', { commitments: [another] }, 0],
  ['the same firm, and the user has ignored that', { commitments: [{ ...another, processed: true }] }, 0],
  ['the same firm, that it is done', { commitments: [done] }, 0],
  ['the same firm earlier', { commitments: [another], date: '2026-07-10T08:00:00' }, 1],
  ['another firm', { commitments: [{ ...another, owner: 'Rozec' }] }, 1],
  ['the same firm, as a check denies', { commitments: [{ ...another, verified: 0.1 }] }, 1],
  ['the same firm, about another site', { commitments: [another], aboutSite: 0.1 }, 1],
  ['the same firm, of another action', { commitments: [{ ...another, actionRef: 'A-002' }] }, 1],
])('a promise stands until its firm says something else: %s', (_, piece, expected) => {
  expect(waiting({ later: [aPiece('EM-02', { ...next, ...piece })] })).toBe(expected)
})

// Both promises lie in one piece, so its date can't rank them: saidAt puts the first a week before
// the note's own date.
test('in a note that is written on, the newer promise replaces the older one', () => {
  const note = aPiece('NT-01', { date: '2026-07-14', commitments: [{ ...promise, saidAt: '2026-07-07' }, another] })
  const site = aSite({ pieces: [note], register: [anAction('A-001', { deadline: inDays(-1) })] })
  expect(pendingCommitments(site).map(({ commitment }) => commitment)).toEqual([another])
})

describe('a mail that was dragged into the folder, and came again by the mailbox', () => {
  const mail = { kind: 'email', title: 'Portes', author: 'Paul <p@petit.example>', date: monday } as const
  // Within this block the name hides the helper for postponements above. The two copies agree in
  // title, author and second, and differ only in their path.
  const byHand = { ...mail, href: '/Parc/Courriels/Portes.eml' }
  const fetched = { ...mail, href: '/Parc/Emails/2026-07-13 Portes 3f9a1c/message.eml' }
  // One sentence promises two things, so door and ramp share their citation and differ in words
  // and day.
  const door = aCommitment({ citation: 'Je pose la porte samedi et la rampe mercredi.', deadline: inDays(10) })
  const ramp = { ...door, description: 'Livrer la rampe', deadline: inDays(14) }
  const answered = <Said extends Commitment>(said: Said) => ({ ...said, processed: true })

  // An answer to one copy holds for the other, promise by promise. The same citation and day are
  // recognised in other words, but the citation alone isn't enough: the ramp still waits after the
  // door is answered. With two fetched twins beside one answered copy, one door still waits.
  // Another title, or two copies that both came by the mailbox, make separate mails.
  test.each<[string, [Partial<Piece>, Commitment[]][], string[]]>([
    [
      'promises once',
      [
        [byHand, [door, ramp]],
        [fetched, [ramp, door]],
      ],
      [door.description, ramp.description],
    ],
    [
      'is answered in the first',
      [
        [byHand, [answered(door), ramp]],
        [fetched, [door, ramp]],
      ],
      [ramp.description],
    ],
    [
      'is answered in the second',
      [
        [byHand, [door, ramp]],
        [fetched, [ramp, answered(door)]],
      ],
      [ramp.description],
    ],
    [
      'is answered, and read in other words since the register has moved on',
      [
        [byHand, [answered(door)]],
        [fetched, [{ ...promise, citation: door.citation! }]],
      ],
      [],
    ],
    [
      'tells more in one of them',
      [
        [byHand, [answered(door)]],
        [fetched, [door, ramp]],
      ],
      [ramp.description],
    ],
    [
      'tells something else in each',
      [
        [byHand, [answered(door)]],
        [fetched, [ramp]],
      ],
      [ramp.description],
    ],
    [
      'has a twin of the same second',
      [
        [byHand, [answered(door)]],
        [fetched, [door]],
        [fetched, [door]],
      ],
      [door.description],
    ],
    [
      'is another one, by its title',
      [
        [byHand, [answered(door)]],
        [{ ...fetched, title: 'Porte' }, [door]],
      ],
      [door.description],
    ],
    [
      'is two that the mailbox brought',
      [
        [fetched, [answered(door)]],
        [fetched, [door]],
      ],
      [door.description],
    ],
  ])('%s', (_, mails, expected) => {
    const pieces = mails.map(([piece, commitments], at) => aPiece(`EM-0${at}`, { ...piece, commitments }))
    const register = [anAction('A-001', { deadline: inDays(-1) })]
    // Neither the order of the copies nor that of the results may matter, hence both directions
    // here and the sorting below.
    for (const order of [pieces, pieces.toReversed()]) {
      const pending = pendingCommitments(aSite({ pieces: order, register }))
      expect(pending.map(({ commitment }) => commitment.description).toSorted()).toEqual(expected.toSorted())
    }
  })
})

describe('wherever they were read', () => {
  // Hides the promise above: this one is whatever aCommitment gives by default.
  const promise = aCommitment()

  function anEmail(status: MailboxEmail['status']): MailboxEmail {
    return {
      id: 'em-01',
      siteId: 'kpr',
      from: 'Paul Petit',
      company: 'Rozec',
      subject: 'Porte',
      receivedAt: '2026-07-13T09:00:00',
      excerpt: '',
      commitments: [promise],
      status,
    }
  }

  // A handled commitment doesn't take its unhandled twin with it, but a handled piece takes all of
  // its own. The bound for another site lies above 0.1 and no higher than 0.2.
  test.each<[string, Partial<Piece>, number]>([
    ['read in a note', {}, 1],
    ['already handled', { commitments: [{ ...promise, processed: true }, promise] }, 1],
    ['of a piece that is handled', { commitmentsProcessed: true }, 0],
    ['of a piece that the site has handled', { id: 'handled' }, 0],
    ['of a piece about another site', { aboutSite: 0.1 }, 0],
    ['of a piece barely about the site', { aboutSite: 0.2 }, 1],
    ['of an e-mail file without a mailbox', { kind: 'email' }, 1],
    ['of a mailbox e-mail that is sorted', { kind: 'email', id: 'em-01' }, 0],
  ])('commitments %s', (_, piece, pending) => {
    const site = aSite({
      pieces: [aPiece('NT-01', { commitments: [promise], ...piece })],
      emails: [anEmail('integrated')],
      processed: new Set(['handled']),
    })
    expect(pendingCommitments(site)).toHaveLength(pending)
  })

  // The file and the mailbox e-mail hold the same promise. Matching an array checks its length
  // too, so it must come out once.
  test('an e-mail to sort gives the commitments of the mailbox, with its id', () => {
    const site = aSite({
      pieces: [aPiece('EM-01', { kind: 'email', commitments: [promise] })],
      emails: [anEmail('to-sort')],
    })
    expect(pendingCommitments(site)).toMatchObject([{ commitment: promise, emailId: 'em-01' }])
  })
})
