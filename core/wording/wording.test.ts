import { expect, test } from 'vitest'
import { EN, FR, wordingFor } from './wording.ts'

test('a reminder says when its action is due and how often it was postponed', () => {
  const late = (date: string, days: number) => ({ overdue: true, date, days }) as const
  const due = (date: string) => ({ overdue: false, date }) as const
  const { registerLine: french } = FR.reminder
  const { registerLine: english } = EN.reminder

  expect(french('Le Quai', 'A-012', 'Poser les châssis', [3, 5], late('10/07/2026', 7))).toBe(
    'Au registre du chantier Le Quai, l’action A-012 « Poser les châssis » a été reportée 2 fois (CR n°3, CR n°5) et est échue depuis le 10/07/2026 (7 jours).',
  )
  expect(french('Le Quai', 'A-012', 'Poser', [4], late('16/07/2026', 1))).toBe(
    'Au registre du chantier Le Quai, l’action A-012 « Poser » a été reportée une fois (CR n°4) et est échue depuis le 16/07/2026 (1 jour).',
  )
  expect(french('Le Quai', 'A-012', 'Poser', [], due('vendredi 17 juillet'))).toBe(
    'Au registre du chantier Le Quai, l’action A-012 « Poser » arrive à échéance le vendredi 17 juillet.',
  )
  expect(english('Le Quai', 'A-012', 'Fit the frames', [4], late('16 July 2026', 1))).toBe(
    'In the register for Le Quai, action A-012 “Fit the frames” has been postponed once (report no. 4) and has been overdue since 16 July 2026 (1 day).',
  )
  expect(english('Le Quai', 'A-012', 'Fit', [1, 2, 3], due('Friday, 17 July'))).toBe(
    'In the register for Le Quai, action A-012 “Fit” has been postponed 3 times (report no. 1, report no. 2, report no. 3) and falls due on Friday, 17 July.',
  )
  expect(english('Le Quai', 'A-012', 'Fit', [], due('Friday, 17 July'))).toBe(
    'In the register for Le Quai, action A-012 “Fit” falls due on Friday, 17 July.',
  )
})

test.each([
  ['closed', -3, 'soldée', 'closed'],
  ['open', null, 'sans date', 'no date'],
  ['late', -2, 'en retard de 2 j', '2 days late'],
  ['late', -1, 'en retard de 1 j', '1 day late'],
  ['due-this-week', 0, 'aujourd’hui', 'today'],
  ['due-this-week', 1, 'demain', 'tomorrow'],
  ['open', 9, 'dans 9 j', 'in 9 days'],
] as const)('an action that is %s, with %s days left, is "%s" and "%s"', (urgency, daysRemaining, french, english) => {
  expect(FR.register.dueStatus({ urgency, daysRemaining })).toBe(french)
  expect(EN.register.dueStatus({ urgency, daysRemaining })).toBe(english)
})

test('counts, dates and people agree with their sentence', () => {
  expect(FR.reminder.subject('KPR', 'A-1, A-2', null, 2)).toBe('KPR — Relance A-1, A-2 : 2 actions au registre')
  expect(EN.reminder.subject('KPR', 'A-1', 'Fit the frames', 1)).toBe('KPR — Reminder A-1: Fit the frames')
  expect(FR.register.rowTail('Gros œuvre', null, 'sans date')).toBe(' (Gros œuvre) · sans date')
  expect(EN.register.rowTail('VRD', '17 July 2026', 'today')).toBe(' (VRD) · due 17 July 2026, today')
  expect(FR.reading.fileLine('plan.pdf', 1)).toBe('Fichier : plan.pdf. Une page.')
  expect(FR.reading.fileLine('plan.pdf', 3)).toBe('Fichier : plan.pdf. 3 pages, dans l’ordre.')
  expect(FR.pieces.attendanceLine('M. Le Goff', 'excused', 'Kerbat')).toBe('M. Le Goff excusé (Kerbat).')
  expect(EN.pieces.attendanceLine('M. Le Goff', 'excused', 'Kerbat')).toBe('M. Le Goff sent apologies (Kerbat).')
  expect(FR.pieces.issuedMeta('site-meeting', 6)).toBe('réunion de chantier · 6 dest.')
  expect(EN.pieces.issuedMeta('site-meeting', 1)).toBe('site meeting · 1 recipient')
  expect(wordingFor()).toBe(FR)
})
