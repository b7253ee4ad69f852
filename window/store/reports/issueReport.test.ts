/*
 * Both tests work on the seeded site held in the window's state, which is replaced as a whole
 * before each of them. The first changes only what the numbering reads: issued reports, pieces and
 * filed names. The second issues one composition, then checks the register, the report, its piece
 * and the journal it leaves, and finally issues again to see that nothing moves.
 */
import { beforeEach, expect, test } from 'vitest'
import { aReport } from '../../../core/worksheets/testSite.ts'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { type DeskState, getState, replaceState, set } from '../state.ts'
import { issueReport, nextReportNumber } from './issueReport.ts'

// The expected journal line and postponement reason are French, so the language is set before the
// state is seeded.
beforeEach(() => {
  followLanguage('fr')
  open()
})

function open(parts: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), ready: true, ...parts })
}

const action = (ref: string) => getState().actions.find((entry) => entry.ref === ref)!

test('the first report goes on from those that the folder holds', () => {
  // Taken before the feed is emptied, because `file` goes on copying its first piece afterwards.
  const { pieces } = getState()
  const file = (name: string) => ({ ...pieces[0]!, kind: 'report' as const, ref: 'CR-02', file: name })
  open({ reports: [], pieces: [], filedReports: [] })
  expect(nextReportNumber()).toBe(1)
  // The highest number is 13, so 14 follows. The 24 of the dated name is not taken for a report
  // number.
  open({ reports: [], pieces: ['CR 13.pdf', 'CR 12.pdf', 'CR du 24-12-2026.pdf'].map(file) })
  expect(nextReportNumber()).toBe(14)
  set((state) => void (state.filedReports = ['CR 14.pdf']), false)
  expect(nextReportNumber()).toBe(15)
  // The enclosing folder counts too: 58 under MOE is passed over, while 16 under OPC leads to 17.
  set((state) => void (state.pieces = ['MOE/CR 58.pdf', 'OPC/CR 16.pdf'].map((href) => ({ ...file('CR.pdf'), href }))))
  expect(nextReportNumber()).toBe(17)
  // Once the site has issued report 1 itself, the folder's 13 no longer sets the pace.
  open({ reports: [aReport(1)], pieces: [file('CR 13.pdf')] })
  expect(nextReportNumber()).toBe(2)
})

test('issuing gives new actions free references and carries over what is still open', async () => {
  const report = aReport(nextReportNumber()!, { status: 'draft', language: 'en', title: 'Site meeting 19' })
  expect(report.number).toBe(19)
  const { deadline: _, ...undated } = action('A-127')
  const before = action('A-126').postponements
  set((state) => void (state.actions = state.actions.map((entry) => (entry.ref === 'A-127' ? undated : entry))))
  const proposed = { ...action('A-124'), openedInReport: 19, owner: 'Rozec Construction', deadline: '' }
  // Both new actions claim A-126, which is taken, so they become A-128 and A-129. Of the four
  // postponed, A-124 gets a new date and A-127 is carried over without one, while A-101 and A-126
  // stay as they were.
  const issued = (await issueReport(
    {
      report,
      newActions: [
        { ...proposed, ref: 'A-126' },
        { ...proposed, ref: 'A-126' },
      ],
      postponed: [
        { ref: 'A-124', deadline: '2026-07-24' },
        { ref: 'A-127' },
        { ref: 'A-101', deadline: '2026-07-24' },
        { ref: 'A-126' },
      ],
    },
    { recipients: 1, integrityHash: 'abc' },
  ))!
  expect(getState().actions.slice(-2)).toMatchObject([
    { ref: 'A-128', id: 'a-kpr-a-128', stakeholderId: 'i-kpr-go' },
    { ref: 'A-129', id: 'a-kpr-a-129' },
  ])
  expect(getState().actions.at(-1)).not.toHaveProperty('deadline')
  expect(action('A-127').postponements).toEqual([{ report: 19, saidAt: report.date, reason: 'repris en séance' }])
  expect(action('A-101').deadline).toBe('2026-06-30')
  expect(issued).toMatchObject({ status: 'issued', diffusionCount: 1, integrityHash: 'abc' })
  expect(issued.frozenActions?.opened.map(({ ref }) => ref)).toEqual(['A-128', 'A-129'])
  expect(issued.frozenActions?.carriedOver.find(({ ref }) => ref === 'A-124')?.deadline).toBe('2026-07-24')
  expect(getState().reports[0]).toBe(issued)
  // The piece also names A-126, which the meeting mentioned but left unchanged.
  expect(getState().pieces.find(({ id }) => id === report.id)).toMatchObject({
    ref: 'KPR-019',
    href: '',
    refs: expect.arrayContaining(['A-126', 'A-128']),
  })
  expect(action('A-126').postponements).toEqual(before)
  // Four actions were named as postponed, yet only the two that moved are counted.
  expect(getState().journal[0]?.detail).toBe('2 actions ouvertes · 2 reportées · 1 destinataire')
  const { actions } = getState()
  // A report already issued is answered as the same object. The new recipient count and hash are
  // ignored, and the proposed action is not added.
  expect(
    await issueReport({ report, newActions: [proposed], postponed: [] }, { recipients: 2, integrityHash: 'x' }),
  ).toBe(issued)
  expect(getState().actions).toBe(actions)
  open({ frozen: 'archived' })
  expect(await issueReport({ report, newActions: [], postponed: [] }, { recipients: 0, integrityHash: '' })).toBeNull()
})
