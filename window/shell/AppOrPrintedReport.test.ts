/*
 * Checks that only a hash with both site and report is read, each part decoded after splitting.
 */
import { expect, test } from 'vitest'
import { printedReport } from './AppOrPrintedReport.tsx'

test.each([
  ['#print=r%C3%A9sidence/cr%2F19', { siteId: 'résidence', reportId: 'cr/19' }],
  ['#print=parc', null],
  ['#parts', null],
  ['', null],
])('a page opened with "%s" prints %j', (hash, report) => {
  expect(printedReport(hash)).toEqual(report)
})
