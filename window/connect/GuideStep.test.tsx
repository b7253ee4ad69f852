/*
 * Checks that an open step draws its picture with the day it was taken, and that loading the
 * picture and reporting a changed screen reach onAction in that order.
 */
import { expect, test, vi } from 'vitest'
import { MISTRAL } from '../../core/guides/guides.ts'
import { startConnecting } from '../testing/connecting.tsx'

test('a step shows its picture with its day, and tells when the screen at the provider has changed', async () => {
  const page = await startConnecting()
  const { StepRow } = await import('./GuideStep.tsx')
  const [account] = MISTRAL.steps
  // The reference gets a source and a day here, because StepRow draws no figure without `src`.
  const reference = { ...account!.reference!, src: 'account.png', capturedOn: '2026-09-14' }
  const onAction = vi.fn()
  page.show(
    <StepRow
      brand="Mistral"
      step={{ ...account!, reference }}
      open
      done={false}
      onOpen={() => {}}
      onDone={() => {}}
      onAction={onAction}
    >
      {null}
    </StepRow>,
  )
  await page.find('figcaption', '14/09/2026')
  page.shown('img[alt^="La console de Mistral"]')!.dispatchEvent(new Event('load'))
  await page.press('L’écran a changé')
  await page.sees('Le guide à jour est publié sur')
  expect(onAction.mock.calls).toEqual([['show_reference'], ['report_mismatch']])
})
