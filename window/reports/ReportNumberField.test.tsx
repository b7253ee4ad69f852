/*
 * Plays the numbering of reports through the real screens, with files in the site's folder
 * standing for reports issued elsewhere. onTheSheet files the given names, has them read, and
 * generates a draft up to the point where it can be issued. The three tests then cover a first
 * number typed by hand, a number taken in the meantime, and a later report that skips one.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { NOTES, startMeeting } from '../testing/startMeeting.tsx'

const NUMBER = 'Numéro du compte-rendu'

async function onTheSheet(filed: string[]) {
  const meeting = await startMeeting()
  // Empty files are enough, as these tests rely on the names only.
  const file = (name: string): void => {
    const folder = join(meeting.site.dir!, 'Comptes-rendus')
    mkdirSync(folder, { recursive: true })
    writeFileSync(join(folder, name), '')
  }
  // The files must be there before readFiledReports runs, or the first proposal would not count
  // them.
  filed.forEach(file)
  const { readFiledReports } = await import('../store/reports/issueReport.ts')
  await readFiledReports()
  await meeting.type('Coller une transcription', NOTES)
  await meeting.press('Générer')
  await meeting.shows('A-001 · 10/07 → 15/10')
  // A function, since the field may be redrawn or absent by the time a test looks. It gives null
  // once the site has an issued report.
  const field = () => meeting.host.querySelector<HTMLInputElement>(`[aria-label="${NUMBER}"]`)
  return { ...meeting, file, field }
}

test('the first report takes the number that is typed, and the next one follows', async () => {
  // Neither of these names yields a proposal: the field starts empty and issuing is disabled until
  // a number is typed.
  const { store, draft, field, button, type, press, shows } = await onTheSheet(['CR n°58.pdf', 'CR MOE n°14.pdf'])
  expect([field()?.value, button('Diffuser')?.disabled]).toEqual(['', true])
  await press('Donnez le numéro')
  expect(document.activeElement).toBe(field())
  await type(NUMBER, '15')
  await shows('Nouveau compte-rendu · n°15')
  expect(draft().composition).toMatchObject({
    report: { id: expect.stringMatching(/-015$/), reference: 'PAR-015', title: 'Réunion de chantier n°15' },
    newActions: [{ openedInReport: 15 }],
  })
  // Going back and generating again must keep the typed 15, which the issued reference then
  // confirms.
  await press('Revenir')
  await (await import('./generateReport.ts')).launch()
  await press('Diffuser')
  await shows('PAR-015 diffusé')
  const { nextReportNumber } = await import('../store/reports/issueReport.ts')
  expect([store.getState().reports[0]?.number, nextReportNumber()]).toEqual([15, 16])
})

test('a number that a colleague has issued meanwhile is not given again', async () => {
  const { store, site, draft, asked, field, file, type, press, shows } = await onTheSheet(['CR 13.pdf'])
  const { isWorking } = await import('./reportUnderWay.ts')
  expect(field()?.value).toBe('14')
  // Arrives after 14 was proposed, and is not read by the test itself, so the issuing step has to
  // notice it.
  file('PAR-014.pdf')
  await press('Diffuser')
  await shows('« PAR-014.pdf » est dans le dossier du chantier')
  // The refusal comes before anything is stored or printed.
  expect([store.getState().reports, asked('printReport')]).toEqual([[], []])
  // Waits for the refused attempt to finish before the number is changed.
  await expect.poll(() => isWorking(site.id)).toBe(false)
  // No file bears 12, yet it is refused as well, with 13 and 14 already filed. The number offered
  // is the one after the highest, 15.
  await type(NUMBER, '12')
  await shows('Le n°12 est déjà pris')
  await press('Prendre le n°15')
  await press('Diffuser')
  await shows('PAR-015 diffusé')
  expect(draft().frozenReport?.number).toBe(15)
})

test('a later report leaves out the number of one that was written elsewhere, and says so', async () => {
  const { store, host, draft, field, file, button, type, press, shows } = await onTheSheet(['CR 13.pdf'])
  await press('Diffuser')
  await shows('PAR-014 diffusé')
  await press('Fermer')
  await expect.poll(draft).toBeNull()
  // A Word file counts like a PDF: with 14 issued here and 15 found in the folder, the next report
  // becomes 16.
  file('CR 15.docx')
  const { readFiledReports } = await import('../store/reports/issueReport.ts')
  await readFiledReports()
  store.openReportDraft()
  await type('Coller une transcription', NOTES)
  await press('Générer')
  await shows('prend le n°16 : « CR 15.docx » est dans le dossier')
  expect([field(), button('Diffuser')?.disabled]).toEqual([null, false])
  expect(host.querySelector('.report-document')?.textContent).toContain('PAR-016')
})
