/*
 * Asks how the dates of a workbook are to be read and passes the answer to the store. The first
 * list supplies the reason, the samples, the file and the id; the others only add their lines to
 * the count. Conflicting samples leave one answer, to set the workbook aside.
 */
import type { DateConvention } from '../../../core/intakeRecords.ts'
import type { KnownList } from '../../../core/siteState.ts'
import { workbookDate } from '../../../core/workbook/reading/workbookDates.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { Panel } from '../../look/Page.tsx'
import { formatDate } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { mailsWaiting } from '../../store/pieces/askModels.ts'
import { resolveHeldRegister } from '../../store/register/chooseLists.ts'
import { fileOf } from '../../store/register/tellLeftOut.ts'
import { toast } from '../../store/showNotices.ts'
import { useDesk } from '../../store/state.ts'
import { isReadOnly } from './refuseChange.ts'

/** Nobody but the user can tell how this workbook writes its dates. Nothing of it is in the register before the answer. */
export function HeldDates({ lists }: { lists: KnownList[] }) {
  const t = useText()
  // Needs at least one list, the first of them with `dates`: the assertions check nothing at run
  // time, and an empty array would throw on the next line.
  const list = lists[0]!
  const { reason, samples } = list.dates!
  const [first = '', second = ''] = samples
  const file = fileOf(list)
  const count = lists.flatMap(({ lines }) => lines).length
  const mails = useDesk(mailsWaiting)

  function answer(convention: DateConvention | null): void {
    if (isReadOnly()) return
    // A null convention sets the workbook aside, and no notice follows.
    const imported = resolveHeldRegister(list.id, convention)
    if (convention) toast(t('register.held.imported', { count: imported }), file, 'ok')
  }

  function example(convention: DateConvention): { example: string } {
    // A sample like 03/04/2026 is 3 April or 4 March, so each button shows its own reading. One
    // that can't be read this way is shown as it was written.
    const day = workbookDate(first, convention)
    return { example: day ? formatDate(day) : first }
  }

  // Stands out as an ordinary button where it is the only answer, and steps back beside the two
  // readings.
  const dismiss = (
    <Button kind={reason === 'conflicting' ? 'ordinary' : 'plain'} onClick={() => void answer(null)}>
      {t('register.held.dismiss')}
    </Button>
  )
  const withMails = (text: string) => (mails > 0 ? `${text} ${t('register.held.mails', { count: mails })}` : text)
  if (reason === 'conflicting') {
    const text = withMails(t('register.held.conflicting', { file, first, second, count }))
    return (
      <Panel ref={handOnFocus} title={t('register.held.title')} text={text}>
        {dismiss}
      </Panel>
    )
  }
  const text = withMails(t('register.held.ambiguous', { file, sample: first, count }))
  return (
    <Panel ref={handOnFocus} title={t('register.held.title')} text={text}>
      <Button onClick={() => void answer('day-first')}>{t('register.held.dayFirst', example('day-first'))}</Button>
      <Button onClick={() => void answer('month-first')}>
        {t('register.held.monthFirst', example('month-first'))}
      </Button>
      {dismiss}
    </Panel>
  )
}
