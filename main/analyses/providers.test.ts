/*
 * Runs the analyses against scripted providers, once per model kind, and checks that the requests
 * they send raise no objection. Each test starts its own models, activates one kind, then makes
 * the calls one after the other. The assertions come last because they look at what the providers
 * have collected by then.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { demoDraft, DEMO_QUESTION } from '../../core/demo/demoQuestion.ts'
import { MODEL_KINDS } from '../../core/models/providers.ts'
import { TRADES } from '../../core/register/trades.ts'
import { nameOf, scriptedModel } from '../../scenarios/scriptedModel.ts'
import { type Models, startModels } from '../models/testing/startModels.ts'
import { objectionsOf } from '../models/testing/serviceDescriptions.ts'
import { judgeKind } from './askAboutFile.ts'
import { analyse } from './runAnalysis.ts'
import { readPages } from './transcribeScan.ts'
import { analysisRequests } from './analysisRequests.ts'

/**
 * Replaced before each test and stopped after it, so the requests of one model kind do not count
 * for the next.
 */
let models: Models
beforeEach(async () => {
  models = await startModels()
  // The script belongs to the instance just started, so it has to be set again each time, before
  // any analysis asks for an answer.
  models.providers.script = scriptedModel
})
afterEach(() => models.stop())

const PROMISE = 'Je poserai les garde-corps le 24 juillet.'
/**
 * The bytes are plain text labelled as PNG: what is exercised is the form of the request, not the
 * reading of an image.
 */
const PAGE = { mime: 'image/png', base64: Buffer.from('une page').toString('base64') } as const

test.each(MODEL_KINDS)('%s takes every kind of request that an analysis makes, on a busy site too', async (kind) => {
  await models.activate(kind)
  const { ctx, draft } = demoDraft(DEMO_QUESTION)
  const day = { language: 'fr', today: '2026-07-15' } as const

  await analysisRequests.rewriteWithModel(ctx, DEMO_QUESTION, draft)
  await analysisRequests.extractCommitments({
    ...day,
    site: ctx.site,
    piece: { ref: 'EM-01', kind: 'email', title: 'Garde-corps', date: '2026-07-14', text: `Bonjour. ${PROMISE}` },
    register: ctx.register,
    stakeholders: [],
    trades: [...TRADES],
  })
  // Each of these promises is held against every open action: more options than a strict schema may list.
  await analysisRequests.extractReport({
    ...day,
    openRegister: Array.from({ length: 200 }, (_, i) => ({ ref: `A-${100 + i}`, description: `Porte ${i}` })),
    transcript: Array.from({ length: 30 }, (_, i) => `Paul : Je poserai la gaine ${i}.`).join('\n'),
  })
  // Twelve copies of the page make this a document of several pages and not just a single image.
  await analyse('document_reading', ({ transport, usage }) =>
    readPages('Relevé.pdf', Array(12).fill(PAGE), transport, 'fr', usage),
  )
  await analyse('commitment_extraction', ({ judge, usage }) => judgeKind('Note.txt', PROMISE, judge, usage))

  // `arrayContaining` ignores order and extra requests but demands each of these names. Without
  // it, an analysis that sent nothing would pass the check below unnoticed.
  expect(models.providers.work().map(nameOf)).toEqual(
    expect.arrayContaining(['FeuilleDeTravail', 'Engagements', 'ExtractionCompteRendu', 'Lecture', 'Jugement']),
  )
  expect(objectionsOf(models.providers)).toEqual([])
})
