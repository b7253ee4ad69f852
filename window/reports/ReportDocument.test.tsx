/*
 * Renders a whole report document to static markup for a table of variations and checks the words
 * a reader would see. The cases cover empty sections, both languages, the next meeting's wording,
 * who validates, and when the hash is shown. Each one changes only a few fields of the same sample
 * report.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import type { Report } from '../../core/siteRecords.ts'
import { aReport, aSite } from '../../core/worksheets/testSite.ts'
import { ReportDocument } from './ReportDocument.tsx'

/**
 * An empty name and an empty title are separate cases, since each has its own fallback in the
 * document.
 */
const signed = (name: string, title: string) => ({ signatory: { name, title } })
const next = (time: string, place: string) => ({ nextMeeting: { date: '2026-09-10', time, place } })

test.each<[Partial<Report>, string]>([
  [{ attendees: [], summary: '' }, '01Synthèse—'],
  [{ attendees: [{ name: 'Ann', role: 'MOA', status: 'absent' }] }, 'Présents : —.Absents : Ann (MOA).02Synthèse'],
  [{ date: '2026-09-03' }, '03/09/2026DIFFUSÉ'],
  [{ date: '2026-09-03', language: 'en' }, '3 September 2026ISSUED'],
  [next('9h00', 'Base vie'), '10 septembre 2026 à 9h00, Base vie.'],
  [next('', 'Base vie'), '10 septembre 2026, Base vie.'],
  [next('', ''), '10 septembre 2026.'],
  [signed('Léa', ''), 'Ordonnancement · Pilotage · Coordination'],
  [{ ...signed('Léa', 'OPC'), language: 'en' }, 'OPCSite meeting'],
  [signed('', 'OPC'), 'Diffusion : 0 destinataire · rédigé avec l’IA de Quillbeam, validé par l’OPC'],
  [
    { ...signed('Léa', ''), language: 'en' },
    '0 recipients · drafted with Quillbeam’s AI, validated by Léa, Coordinator',
  ],
  [{ date: '2027-01-05', diffusedAt: '2027-01-06T08:12:00' }, 'validé par l’OPC · 6 janvier 2027'],
  [{ integrityHash: undefined }, 'Empreinte SHA-256 calculée à la diffusion'],
  [{ status: 'draft', integrityHash: 'ab…cd' }, 'Empreinte SHA-256 calculée à la diffusion'],
  [{ status: 'draft', integrityHash: 'ab…cd', example: 'prepared' }, 'Non diffusé.SHA-256 ab…cd'],
])('a report with %o reads "%s"', (parts, words) => {
  // The case's parts are spread last, so that a case can turn the issued report into a draft.
  const report = aReport(7, { status: 'issued', ...parts })
  const { site, firm } = aSite()
  const page = (
    <ReportDocument {...{ report, site, firm }} newActions={[]} postponed={[]} recipients={0} status={report.status} />
  )
  // Tags are removed with nothing in their place, so neighbouring elements run together: number,
  // heading and text become "01Synthèse—".
  expect(renderToStaticMarkup(page).replace(/<[^>]+>/g, '')).toContain(words)
})
