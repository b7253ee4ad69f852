/*
 * Guards the places where the program recognises its own wording in stored text. Each row gives a
 * writer for today's words, the French and English forms that dossiers may already hold, and a
 * predicate that runs the real recognising code. The loop writes in each language, then returns to
 * French and expects both the new and the stored text to be known. Some predicates ask a function
 * directly; others let an operation change a piece and inspect its particulars afterwards.
 */
import { expect, test } from 'vitest'
import { LANGUAGES } from '../../core/chosenLanguage.ts'
import type { RegisterDates, RegisterRow } from '../../core/intakeRecords.ts'
import { isOwnWriting } from '../../core/search/dropQuotesAndSignatures.ts'
import { wordingFor } from '../../core/wording/wording.ts'
import { aPiece } from '../../core/worksheets/testSite.ts'
import { isSourceMark } from '../../core/worksheets/sourceMarks.ts'
import { isEvidence } from '../../core/worksheets/quotedPassages.ts'
import { aRow, aWorkbook } from '../testing/sampleFiles.ts'
import { currentLanguage, setLanguage, t } from './interfaceLanguage.ts'
import { detectAnswer } from './pieces/answeredReminders.ts'
import { signed } from './mail/fillMissingNames.ts'
import { deliveryOf } from './mail/reminderDelivery.ts'
import { addReading, isBeingRead } from './pieces/scannedPieces.ts'
import { isUnread } from './pieces/unreadableFiles.ts'
import { registerText, takeWorkbook } from './register/takeWorkbooks.ts'
import { defaultSettings, seed } from './initialState.ts'
import { getState, replaceState, set } from './state.ts'
import { inEitherLanguage } from './inEitherLanguage.ts'
import { markIntegrated } from './worksheets/answeredCommitments.ts'

/**
 * The language is read at each call, because the writers in the table run only after the loop has
 * set it.
 */
const words = () => wordingFor(currentLanguage())

/**
 * Returns a writer, so nothing is taken in while the table is being built. Actions and folder
 * lists start empty, which leaves the sample row alone to shape the text. Fields given in row
 * override the default deadline cell, and dates, when given, describes how the list's dates were
 * understood.
 */
const workbook = (row: Partial<RegisterRow>, dates?: RegisterDates) => () => {
  const state = { ...seed(), actions: [], folderLists: [] }
  const file = aWorkbook('Suivi.xlsx', [aRow('Poser', { deadlineCell: '04/03/2026', ...row })], {
    ...(dates && { list: { dates } }),
  })
  takeWorkbook(state, file)
  // The text is read after takeWorkbook has worked on the same state, since it reports what was
  // taken in.
  return registerText(state, file)!
}
/**
 * A register's text counts as known when it is rejected as evidence; the piece is otherwise the
 * sample one.
 */
const isWorkbook = (text: string) => !isEvidence(aPiece('NT-01', { text }))

/** A piece's particulars after something was done to it in the dossier. */
function particularsAfter(act: () => void, state: string, kind: 'photos' | 'reminder' | 'email'): string {
  // The words under test go into the particulars as they would be stored, for example 'Léa · à
  // lire'. A predicate then looks at what the operation left: for a piece to read or a mail to
  // sort the words must be gone, which happens only if they were recognised.
  const piece = aPiece('P-01', { kind, title: 'Point', meta: `Léa · ${state}`, inProgress: kind === 'photos' })
  // The piece is the only one in the state, so the first entry read below is the one that was
  // acted on.
  replaceState({ ...seed(), pieces: [piece] })
  act()
  return getState().pieces[0]!.meta
}
const reading = { readable: true, text: 'Fissure', nature: 'photo', model: 'm', pages: 1 }
/**
 * Stages a reply to a reminder already marked as answered. The predicate expects the particulars
 * unchanged, so an old mark such as 'reply received 12/07' must be recognised and not joined by a
 * second one.
 */
const answer = () =>
  set((state) => {
    // Its subject and recipient repeat the title and the name in the piece under test, and its
    // address is the author of the reply below.
    const letter = {
      kind: 'reminder' as const,
      to: 'lea@rozec.example',
      toName: 'Léa',
      company: 'Rozec',
      subject: 'Point',
    }
    const sent = { ...letter, id: 'p', status: 'sent' as const, sentAt: state.today, body: '', refs: [], cites: [] }
    // The first seeded worksheet serves as a carrier, its proposals replaced by this one sent
    // reminder.
    state.worksheets = [{ ...state.worksheets[0]!, proposals: [sent] }]
    detectAnswer(state, aPiece('EM-01', { kind: 'email', title: 'RE: Point', author: letter.to }))
  })

// What is written now, and how dossiers and sent mails hold it. Where a rewording makes a row fail, the old words are still
// out there: leave the row as it is, and add them to the former ones beside the text.
test.each<[what: string, write: () => string, stored: [string, string], isKnown: (text: string) => boolean]>([
  [
    'a reminder’s subject',
    () => words().reminder.subject('KPR', 'A-012, A-014', null, 2),
    ['KPR — Relance A-012 : Poser les châssis', 'KPR — Reminder A-012: Fit the frames'],
    (title) => isOwnWriting(aPiece('EM-01', { kind: 'email', title })),
  ],
  [
    'an imported register',
    workbook({ ref: 'A-001' }),
    ['Registre d’actions — 1 ligne importée : A-001.', 'Action register — 1 row imported: A-001.'],
    isWorkbook,
  ],
  [
    'a register without numbers',
    workbook({}),
    ['Registre d’actions — 2 lignes reprises ; le', 'Action register — 2 rows taken in; the'],
    isWorkbook,
  ],
  [
    'a renumbered register',
    workbook({ refCell: '12.3' }),
    ['Registre d’actions — 2 lignes reprises, sous', 'Action register — 2 rows taken in, under'],
    isWorkbook,
  ],
  [
    'a held register',
    workbook({}, { kind: 'undecidable', reason: 'ambiguous', samples: ['03/04/2026'] }),
    ['Registre d’actions — 2 ligne(s) en attente', 'Action register — 2 line(s) waiting'],
    isWorkbook,
  ],
  [
    'a mark of the source check',
    () => words().worksheetRepair.unverifiedSource,
    [' [Source non vérifiée — à relire]', ' [Source unverified — review]'],
    (em) => isSourceMark({ em }),
  ],
  [
    'a piece to read',
    () => t('store.piece.stateToRead'),
    ['à lire', 'to read'],
    (state) => !particularsAfter(() => addReading('p-01', reading), state, 'photos').includes(state),
  ],
  [
    'a piece without text',
    () => t('store.piece.noText'),
    ['aucun texte trouvé', 'no text found'],
    (state) => !isBeingRead(aPiece('PH-01', { inProgress: true, meta: `1 photo · ${state} · déposée` })),
  ],
  [
    'an unreadable piece',
    () => t('store.piece.stateUnreadable'),
    ['illisible', 'unreadable'],
    (state) => isUnread({ meta: `1 page · ${state} · déposée` }),
  ],
  [
    'a piece too heavy to read',
    () => t('store.piece.stateNotRead'),
    ['non lue', 'not read'],
    (state) => isUnread({ meta: `1 page · ${state}` }),
  ],
  [
    'the promise to read a piece',
    () => t('store.piece.willBeRead'),
    [
      'Le contenu sera lu par la reconnaissance de texte (image ou scan).',
      'The content will be read by text recognition (image or scan).',
    ],
    (text) => inEitherLanguage('store.piece.willBeRead').includes(text),
  ],
  [
    'an answered reminder',
    () => t('store.piece.replyReceived', { date: '12/07' }),
    ['réponse reçue 12/07', 'reply received 12/07'],
    (state) => particularsAfter(answer, state, 'reminder') === `Léa · ${state}`,
  ],
  [
    'a mail to sort',
    () => t('store.piece.toSort'),
    ['à trier', 'to sort'],
    (state) => particularsAfter(() => set((site) => markIntegrated(site, 'p-01')), state, 'email') === 'Léa',
  ],
  [
    'a reminder on its way',
    () => t('store.reminder.sending', { name: 'Léa', from: 'opc@quai.fr' }),
    ['Envoi à Léa depuis opc@quai.fr…', 'Sending to Léa from opc@quai.fr…'],
    (result) => deliveryOf({ result }) === 'sending',
  ],
  [
    'a reminder in the mail client',
    () => t('store.reminder.draftOpened', { name: 'Léa', ref: 'A-012' }),
    ['Brouillon ouvert dans votre messagerie pour Léa', 'Draft opened in your mail client for Léa'],
    (result) => deliveryOf({ result }) === 'handed-over',
  ],
  [
    'a name that is still missing',
    () => t('store.defaultCoordinatorName'),
    ['Votre nom (Réglages)', 'Your name (Settings)'],
    (line) => signed(line, defaultSettings()) === '',
  ],
  [
    'a report whose PDF is missing',
    () => t('report.gate.pdfMissing'),
    ['le PDF manque — générez-le, puis réessayez', 'the PDF is missing — generate it, then retry'],
    (reason) => inEitherLanguage('report.gate.pdfMissing').includes(reason),
  ],
])('%s is known again by its words', (_, write, stored, isKnown) => {
  // The index picks the stored form belonging to the language, French at 0 and English at 1.
  for (const [at, language] of LANGUAGES.entries()) {
    setLanguage(language)
    const written = write()
    const others = [written, stored[at]!]
    // Recognition runs under the French interface in both rounds, so the English text must be
    // known without English being the current language. Code that compared only with the current
    // wording would fail in the second round.
    setLanguage('fr')
    // Comparing the unknown texts with an empty list makes a failure show the very words that were
    // not recognised.
    expect(others.filter((text) => !isKnown(text))).toEqual([])
  }
  // A counter-example for each row: it has a site and an action number but none of the wordings,
  // so a predicate that accepts everything fails here.
  expect(isKnown('KPR — Livraison A-012')).toBe(false)
})
