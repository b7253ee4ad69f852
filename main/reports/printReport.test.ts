import { mkdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { PDFDocument } from '@pdfme/pdf-lib'
import { expect, onTestFinished, test } from 'vitest'
import type { Shell } from '../../desktop/shell.ts'
import { setShell, shell } from '../app/runningShell.ts'
import { openFolder } from '../app/siteRequests.ts'
import { operation, provenanceFor, settledWhole } from '../models/callModel.ts'
import { startModels } from '../models/testing/startModels.ts'
import { printReport } from './printReport.ts'

test('a report whose folder was away at its issue names its model when it is printed later', async () => {
  const models = await startModels()
  onTestFinished(() => models.stop())
  await models.activate('mistral', ['report'])
  const run = operation(undefined, provenanceFor('report', null))
  await settledWhole(run, async () => {})

  const dir = join(models.home, 'Parc')
  mkdirSync(dir)
  const { id: siteId } = openFolder(dir)
  const report = { id: 'cr-1', status: 'issued', operationIds: [run.operationId] }
  models.base.putDoc('state', siteId, siteId, { version: 3, reports: [report] })
  const pdf = async () => (await PDFDocument.create()).save()
  const page = { id: 77, on() {}, async load() {}, run: async () => 'ready', pdf, destroy() {} }
  setShell({ ...shell(), open: () => page } as unknown as Shell)

  const path = await printReport({ siteId, reportId: 'cr-1', dir, reference: 'PAR-001' })
  expect(readFileSync(path, 'latin1')).toContain('<qb:aiProvider>mistral</qb:aiProvider>')
})
