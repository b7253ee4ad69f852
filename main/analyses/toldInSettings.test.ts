/*
 * Builds the requests that the program would send for a site of 70 very long pieces, and holds
 * them against the French and English settings texts. The first test compares the members of each
 * request with a table, then looks for the table's words in the French text. The second measures
 * how much of the long input got through and looks for that figure in both languages. The limits
 * are measured here and not imported, so a builder that sends more, less or something new fails
 * until the texts follow.
 */
import { expect, test } from 'vitest'
import { aPiece, aSite } from '../../core/worksheets/testSite.ts'
import { compose } from '../../core/worksheets/composeWorksheet.ts'
import { translator } from '../../locales/text.ts'
import type { ModelMessage } from '../models/askProvider.ts'
import { buildCommitmentsMessages } from './findCommitments.ts'
import { kindJudgment } from './judgments/kindFromText.ts'
import { mailRelevanceJudgment } from './judgments/mailAboutSite.ts'
import { buildExtractionMessages } from './reportFromTranscript.ts'
import { prepareRewrite } from './worksheets/worksheetPrompt.ts'

// Coordinators copy what the settings say of a request into their record of processing, so all that it holds is told there.

const LONG = 'La grue part lundi. '.repeat(1000)
/**
 * Each text is 20 × 1000 = 20,000 characters. The input has to exceed what the builders let
 * through, or the lengths measured below would be its own and not their limits.
 */
const ctx = aSite({ pieces: Array.from({ length: 70 }, (_, i) => aPiece(`NT-${i}`, { text: LONG })) })
const draft = compose(ctx, 'Quand part la grue ?', 'F-001', '09:00:00')
const { language, today, site } = ctx
const [piece] = ctx.pieces
const nobody = { register: [], openRegister: [], stakeholders: [], trades: [] }

/**
 * Skips the first message and parses the second, whose content is JSON in these requests.
 */
const shown = ([, user]: ModelMessage[]) => JSON.parse(user!.content as string)
const worksheet = shown(prepareRewrite(ctx, draft.question, draft))
const commitments = shown(buildCommitmentsMessages({ ...nobody, language, today, site, piece: piece! }))
const report = shown(buildExtractionMessages({ ...nobody, language, today, transcript: LONG }))

test.each([
  [
    'worksheet',
    worksheet,
    {
      site: 'commune du chantier',
      question: 'question',
      pieces: 'extraits',
      register: 'registre',
      stakeholders: 'vous et vos collègues',
      draft: 'première version',
    },
  ],
  [
    'commitment_extraction',
    commitments,
    {
      site: 'commune du chantier',
      piece: 'pièce lue',
      register: 'actions ouvertes',
      stakeholders: 'vous et vos collègues',
      trades: 'lots',
    },
  ],
  [
    'report',
    report,
    { stakeholders: 'vous et vos collègues', openRegister: 'actions ouvertes', transcript: 'transcription' },
  ],
] as const)('the settings name all that a %s sends', (treatment, request, told) => {
  const general = ['today', 'day', 'language', 'workflow']
  // The arrays are compared in order, so the table lists its members as the builder writes them.
  // The general ones are left out because the table has no words for them.
  expect(Object.keys(request).filter((member) => !general.includes(member))).toEqual(Object.keys(told))
  const text = translator('fr')(`treatments.${treatment}.sent`)
  for (const words of Object.values(told)) expect(text).toContain(words)
})

const excerpts: number[] = worksheet.pieces.map(({ text }: { text: string }) => text.length)
const mail: any = mailRelevanceJudgment(site, { text: LONG }).state.message
const firstLines: any = kindJudgment('note.txt', LONG).state.first_lines

test.each([
  ['worksheet', excerpts.length, 'pièces au plus', 'pieces'],
  ['worksheet', Math.max(...excerpts), 'caractères chacun au plus', 'characters each'],
  ['commitment_extraction', commitments.piece.text.length, 'caractères, puis', 'characters, then'],
  ['commitment_extraction', firstLines.length, 'premiers caractères', 'characters'],
  ['commitment_extraction', mail.text.length, 'premiers caractères', 'characters'],
] as const)('the settings tell how much a %s sends: %i', (treatment, most, french, english) => {
  // English groups thousands with a comma, which becomes a space for French: 20000 is looked for
  // as "20,000" and as "20 000". Only the first comma is replaced, enough below a million.
  const number = most.toLocaleString('en')
  expect(translator('fr')(`treatments.${treatment}.sent`)).toContain(`${number.replace(',', ' ')} ${french}`)
  expect(translator('en')(`treatments.${treatment}.sent`)).toContain(`${number} ${english}`)
})
