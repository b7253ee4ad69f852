import { workbookDate } from '../../../core/dates.ts'
import type { DateConvention } from '../../../core/intakeRecords.ts'
import type { HeldRegister } from '../../../core/siteState.ts'
import { Button } from '../../look/Button.tsx'
import { Panel } from '../../look/Page.tsx'
import { formatDate } from '../../store/days.ts'
import { useText } from '../../store/language.ts'
import { resolveHeldRegister } from '../../store/register/workbookImport.ts'
import { useDemo } from '../../store/state.ts'
import { toast } from '../../store/toasts.ts'
import { isReadOnly } from './refusals.ts'

/** The workbooks whose dates can be read two ways. Nothing of them is in the register before the user has answered. */
export function HeldRegisters() {
  const held = useDemo((state) => state.heldRegisters)
  return held.map((workbook) => (
    <div key={workbook.path} className="held-register" aria-live="polite">
      <Held {...workbook} />
    </div>
  ))
}

function Held({ path, file, reason, samples, rows }: HeldRegister) {
  const t = useText()
  const [first = '', second = ''] = samples
  const count = rows.length

  function answer(convention: DateConvention | null): void {
    if (isReadOnly()) return
    const imported = resolveHeldRegister(path, convention)
    if (convention) toast(t('register.held.imported', { count: imported }), file, 'ok')
  }

  function example(convention: DateConvention): { example: string } {
    const day = workbookDate(first, convention)
    return { example: day ? formatDate(day) : first }
  }

  if (reason === 'conflicting') {
    return (
      <Panel title={t('register.held.title')} text={t('register.held.conflicting', { file, first, second, count })}>
        <Button onClick={() => answer(null)}>{t('register.held.dismiss')}</Button>
      </Panel>
    )
  }
  return (
    <Panel title={t('register.held.title')} text={t('register.held.ambiguous', { file, sample: first, count })}>
      <Button onClick={() => answer('day-first')}>{t('register.held.dayFirst', example('day-first'))}</Button>
      <Button onClick={() => answer('month-first')}>{t('register.held.monthFirst', example('month-first'))}</Button>
      <Button kind="plain" onClick={() => answer(null)}>
        {t('register.held.dismiss')}
      </Button>
    </Panel>
  )
}
