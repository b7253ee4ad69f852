/*
 * Pins the French wording of the line about meetings, for the demonstration and for real sites.
 * One table goes through the sites that have reports, where number, date, type and status decide
 * the sentence. A second test covers a real site without reports, where the pieces speak instead.
 */
import { expect, test } from 'vitest'
import { DOSSIER } from '../../../core/demo/demoDossier.ts'
import type { Piece, Report } from '../../../core/siteRecords.ts'
import { translator } from '../../../locales/text.ts'
import { meetingLine } from './lastAndNextMeeting.ts'

const today = '2026-07-15'
const { site } = DOSSIER
const t = translator('fr')

/**
 * An issued site meeting of a week earlier, so that a case names just what sets it apart: with no
 * `date` given, a report can't count as today's.
 */
function aReport(number: number, more: Partial<Report> = {}): Report {
  return { ...DOSSIER.reports[0]!, number, date: '2026-07-07', type: 'site-meeting', status: 'issued', ...more }
}

function aPiece(more: Partial<Piece> = {}): Piece {
  return { ...DOSSIER.pieces[0]!, meta: 'PDF · 3 pages', ...more }
}

// The columns are the name of the case, the mode, the reports, then the expected label and title.
// The highest number of all reports sets the next meeting, while only an issued site meeting of
// today is announced as held. Hence draft n°8 leaves n°7 announced, and visit n°7 still makes the
// next meeting n°8.
test.each<[string, 'demo' | 'real', Report[], string, string]>([
  [
    'the demonstration has its meeting this morning',
    'demo',
    [aReport(18), aReport(17)],
    'Réunion n°19 ce matin à 9h00',
    'Réunion de chantier n°19 ce matin à 9h00.',
  ],
  [
    'its report was issued',
    'demo',
    [aReport(18), aReport(19, { date: today })],
    'Réunion n°19 tenue ce matin — CR diffusé',
    'Réunion de chantier n°19 tenue ce matin — le compte-rendu est diffusé.',
  ],
  [
    'a report was issued today',
    'real',
    [aReport(7, { date: today })],
    'Réunion n°7 — compte-rendu diffusé aujourd’hui',
    'Réunion de chantier n°7 — le compte-rendu est diffusé.',
  ],
  [
    'the next report is a draft still',
    'real',
    [aReport(7, { date: today }), aReport(8, { date: today, status: 'draft' })],
    'Réunion n°7 — compte-rendu diffusé aujourd’hui',
    'Réunion de chantier n°7 — le compte-rendu est diffusé.',
  ],
  [
    'the report of today is a draft',
    'real',
    [aReport(7, { date: today, status: 'draft' })],
    'Dernier compte-rendu n°7 · 15/07/2026',
    `Prochaine réunion de chantier n°8 — ${site.meetingCadence}.`,
  ],
  [
    'a visit is no meeting',
    'real',
    [aReport(6), aReport(7, { date: today, type: 'visit' })],
    'Dernier compte-rendu n°7 · 15/07/2026',
    `Prochaine réunion de chantier n°8 — ${site.meetingCadence}.`,
  ],
])('%s', (_case, mode, reports, label, title) => {
  // The pieces can stay empty because each case has a report, which keeps the count of pieces out
  // of play.
  expect(meetingLine({ mode, site, today, reports, pieces: [] }, t)).toEqual({ label, title })
})

test('a site without reports says how its pieces fare, in whichever language they were read', () => {
  const pieces = [
    aPiece(),
    aPiece({ meta: 'PDF · unreadable' }),
    aPiece({ meta: 'PDF · illisible' }),
    aPiece({ inProgress: true }),
    aPiece({ inProgress: true }),
    aPiece({ inProgress: true, meta: '1 photo · à lire · aucun texte trouvé' }),
  ]
  const line = (some: Piece[]) => meetingLine({ mode: 'real', site, today, reports: [], pieces: some }, t)
  // Of the three pieces in progress two count as being read: the one whose text was looked for in
  // vain is left out, and isn't unreadable either. The two unread ones are 'unreadable' and
  // 'illisible'.
  expect(line(pieces)).toEqual({
    label: '6 pièces disponibles · 2 en lecture · 2 non lues',
    title: 'Le dossier KPR est sur le bureau.',
  })
  expect(line([])).toEqual({
    label: 'Aucune pièce disponible',
    title: 'Ajoutez les premières pièces du chantier.',
  })
  // The same empty list as above, but during the first reading the user isn't asked to add pieces.
  const awaited = meetingLine({ mode: 'real', site, today, reports: [], pieces: [], firstReading: true }, t)
  expect(awaited.title).toBe('Le dossier KPR est sur le bureau.')
})
