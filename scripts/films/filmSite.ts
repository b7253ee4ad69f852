// The made-up site that the films show.

import { mkdirSync, utimesSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { utils, write } from '@e965/xlsx'
import { PDFDocument } from '@pdfme/pdf-lib'
import { addDaysIso, formatDateShort } from '../../core/dates.ts'
import { wordDocument } from '../../indexer/testing/troublesomeFiles.ts'
import type { Language } from '../../locales/text.ts'

const SITE_NAME = 'Résidence des Aulnes'
export const COORDINATOR = 'Claire Vidal'

/**
 * The keys also stand in the tracker's trade column and in the meetings' action items. Contacts
 * are matched by their full text across mails, tracker and meetings, so they are taken from here
 * and not typed again.
 */
export const CONTRACTORS = {
  GO: { contact: 'Paul Lemoine', email: 'paul@lemoine.example' },
  MEX: { contact: 'Sofia Ferrand', email: 'sofia@ferrand.example' },
  ELEC: { contact: 'Karim Aubry', email: 'karim@aubry.example' },
}
const { GO, MEX, ELEC } = CONTRACTORS

/** So many days from the films' own day, a Thursday. */
export function day(offset: number): string {
  // Answers an ISO date: `day(5)` is 2026-10-13 and `day(-3)` is 2026-10-05. A few texts name a
  // day in words, such as the surveyor's Thursday, and do not move with this date.
  return addDaysIso('2026-10-08', offset)
}

/** Writes the site's folder into `parent`, and answers its path. */
export async function writeSite(parent: string, language: Language): Promise<string> {
  const say = (french: string, english: string) => (language === 'fr' ? french : english)
  // For sentences that a person reads; the tracker's cells and the files' times use the ISO form
  // of `day`.
  const date = (offset: number) => formatDateShort(day(offset), language)
  const folder = join(parent, say('Chantiers', 'Sites'), SITE_NAME)
  // `name` may hold a folder, as in "Plans/Plan du parking.pdf", so the parent folders are made
  // first. An existing file of that name is overwritten.
  const file = (name: string, offset: number, hour: string, content: Uint8Array | string): void => {
    const path = join(folder, name)
    // Without a zone, the time is read as local time, the same clock by which `beginDay` sets the
    // window's morning.
    const moment = new Date(`${day(offset)}T${hour}`)
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, content)
    // Comes after the writing, which would set the time to now; the files then look as old as
    // their story says.
    utimesSync(path, moment, moment)
  }
  // The subject is also the file's name, so it must hold no slash and differ from the other
  // subjects. The header's date and the file's time come from the same moment: 17:05 local time,
  // two hours ahead of UTC, is written as 15:05 GMT.
  const mail = ({ contact, email }: typeof GO, offset: number, hour: string, subject: string, text: string): void => {
    const sent = new Date(`${day(offset)}T${hour}`).toUTCString()
    // The empty string further down makes the blank line that ends a mail's headers; without it
    // the text would be read as a header.
    const head = [`From: ${contact} <${email}>`, `Date: ${sent}`, `Subject: ${subject}`]
    file(
      `Emails/${subject}.eml`,
      offset,
      hour,
      [...head, 'Content-Type: text/plain; charset=utf-8', '', text].join('\n'),
    )
  }

  mail(
    GO,
    -3,
    '17:05',
    say('Récolement', 'As-built drawings'),
    say(
      'Le géomètre passe jeudi ; les plans de récolement suivront (A-015).',
      'The surveyor comes on Thursday; the as-built drawings will follow (A-015).',
    ),
  )
  // The heart of the story: this mail says `date(12)`, 20 October, while the older planning and
  // the tracker still say day 5, 13 October. That is the week of delay which the last meeting
  // reports, so the three have to move together.
  mail(
    MEX,
    -1,
    '16:42',
    say('Livraison des fenêtres', 'Delivery of the windows'),
    say(
      `Les fenêtres du bâtiment B seront livrées le ${date(12)} (A-014). La pose commence le lendemain.`,
      `The windows of building B will be delivered on ${date(12)} (A-014). Fitting begins the next day.`,
    ),
  )
  mail(
    ELEC,
    -2,
    '09:15',
    say('Éclairage du parking', 'Car park lighting'),
    say(
      'Le plan d’éclairage du parking attend les cotes du faux plafond (A-016).',
      'The lighting plan of the car park is waiting for the ceiling heights (A-016).',
    ),
  )
  // The dossier film finds this file by its name, in both languages. Written a day after the
  // tracker, it tells that balcony B12 is finished, while the tracker still has A-012 open.
  file(
    say('Visite du bâtiment B.docx', 'Visit to building B.docx'),
    -1,
    '11:20',
    word([
      say(
        'Les reprises du balcon B12 sont terminées ; le support est sec (A-012).',
        'The repairs to balcony B12 are finished; the surface is dry (A-012).',
      ),
      say(
        'Les baies du deuxième étage sont prêtes. Sans les fenêtres, les cloisons ne peuvent pas commencer (A-014).',
        'The openings on the second floor are ready. Without the windows, the partitions cannot begin (A-014).',
      ),
      say(
        'L’accès pompiers est dégagé. La benne côté rue est à remplacer avant la fin de la semaine.',
        'The fire access is clear. The skip on the street side must be replaced before the end of the week.',
      ),
    ]),
  )
  // Dated five days before the joiner's mail, so that the later delivery date is also the newer
  // source.
  file(
    say('Planning indice 4.pdf', 'Gantt chart issue 4.pdf'),
    -6,
    '14:05',
    await pdf([
      say(
        `Fenêtres du bâtiment B : livraison prévue le ${date(5)}, pose en une semaine.`,
        `Windows of building B: delivery planned for ${date(5)}, fitted in one week.`,
      ),
      say(
        'Cloisons du deuxième étage après la mise hors d’air.',
        'Second-floor partitions once the building is weathertight.',
      ),
    ]),
  )
  file(
    say('Plans/Plan du parking.pdf', 'Drawings/Car park plan.pdf'),
    -6,
    '10:30',
    await pdf([
      say(
        'Parking, niveau -1, indice B : 28 places, local vélos, gaines techniques.',
        'Car park, level -1, issue B: 28 spaces, bicycle store, service ducts.',
      ),
    ]),
  )
  file(
    say('PV essais béton.pdf', 'PV concrete tests.pdf'),
    -8,
    '15:10',
    await pdf([
      say(
        'Essais à 28 jours du plancher haut : résultats conformes (A-011).',
        'Tests at 28 days of the upper floor slab: results comply (A-011).',
      ),
    ]),
  )
  // The oldest file: 62 days back is 7 August, long before the first meeting.
  file(
    say('Marchés/CCTP menuiseries.pdf', 'Contracts/CCTP joinery.pdf'),
    -62,
    '09:00',
    await pdf([
      say(
        'Fenêtres en aluminium à double vitrage, livrées bâtiment par bâtiment.',
        'Double-glazed aluminium windows, delivered building by building.',
      ),
    ]),
  )

  const [open, closed] = [say('En cours', 'Open'), say('Soldée', 'Closed')]
  // Rows follow the order of the six headings, which are split at the bar, so no heading may
  // contain one. Deadlines are counted from the films' day: A-012 fell due on 6 October and is
  // still open on the 8th, hence late. A-017 is the highest number, and the report film relies on
  // that when it looks for A-018.
  file(
    say('Suivi des actions.xlsx', 'Action tracker.xlsx'),
    -2,
    '18:00',
    workbook([
      say('Réf.|Action|Lot|Responsable|Échéance|Statut', 'Ref.|Action|Trade|Owner|Deadline|Status').split('|'),
      [
        'A-011',
        say('Transmettre les essais béton', 'Send the concrete test results'),
        'GO',
        GO.contact,
        day(-8),
        closed,
      ],
      ['A-012', say('Reprendre le balcon B12', 'Repair balcony B12'), 'GO', GO.contact, day(-2), open],
      [
        'A-014',
        say('Livrer les fenêtres du bâtiment B', 'Deliver the windows of building B'),
        'MEX',
        MEX.contact,
        day(5),
        open,
      ],
      [
        'A-015',
        say('Remettre les plans de récolement', 'Hand over the as-built drawings'),
        'GO',
        GO.contact,
        day(6),
        open,
      ],
      [
        'A-016',
        say('Diffuser le plan d’éclairage du parking', 'Issue the car park lighting plan'),
        'ELEC',
        ELEC.contact,
        day(12),
        open,
      ],
      [
        'A-017',
        say('Présenter le prototype de garde-corps', 'Present the sample balustrade'),
        'MEX',
        MEX.contact,
        day(21),
        open,
      ],
    ]),
  )
  return folder
}

/**
 * The text goes between the tags as it stands, so a paragraph must hold no ampersand or angle
 * bracket.
 */
function word(paragraphs: string[]): Buffer {
  return wordDocument(paragraphs.map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`).join(''))
}

async function pdf(lines: string[]): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  // Places are counted in points from the bottom left, so 760 is near the top of the page. No
  // width is given, hence no wrapping: each string stays on one line, under the site's name, and
  // has to be short enough for the page.
  document.addPage().drawText([SITE_NAME, ...lines].join('\n'), { x: 56, y: 760, size: 11 })
  return document.save()
}

/**
 * Cells are strings, the deadlines too, so a date stays the text "2026-10-13" and does not become
 * a spreadsheet date.
 */
function workbook(rows: string[][]): Buffer {
  return write(utils.book_new(utils.aoa_to_sheet(rows), 'Actions'), { type: 'buffer', bookType: 'xlsx' })
}
