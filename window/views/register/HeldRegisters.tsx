/*
 * Puts one panel on the screen for each question that held workbooks raise, and sends the answer
 * to the store. Workbooks of the same list share a question; one that belongs to no known list is
 * asked about under its path. The reason of a group's first workbook picks the panel: whether the
 * list holds actions at all, or how its dates are read.
 */
import { workbookDate } from '../../../core/dates.ts'
import type { DateConvention } from '../../../core/intakeRecords.ts'
import type { HeldRegister } from '../../../core/siteState.ts'
import { Button } from '../../look/Button.tsx'
import { Panel } from '../../look/Page.tsx'
import { formatDate } from '../../store/days.ts'
import { useText } from '../../store/language.ts'
import { answerList, listOf, resolveHeldRegister } from '../../store/register/workbookImport.ts'
import { useDemo } from '../../store/state.ts'
import { toast } from '../../store/toasts.ts'
import { isReadOnly } from './refusals.ts'

/**
 * The workbooks that only the user can settle: their dates can be read two ways, or a list in them may hold something
 * else than actions. Nothing of them is in the register before the answer.
 */
export function HeldRegisters() {
  const held = useDemo((state) => state.heldRegisters)
  // A list that is saved each week under a new name is asked about once.
  const questions = Map.groupBy(held, (workbook) => listOf(workbook) ?? workbook.path)
  // A doubtful list gets its whole group, since the answer goes by the list; a question about
  // dates gets the first workbook alone, since that answer goes by the path.
  return [...questions].map(([key, workbooks]) => (
    <div key={key} className="held-register" aria-live="polite">
      {workbooks[0]!.reason === 'doubtful' ? <DoubtfulList list={key} held={workbooks} /> : <Held {...workbooks[0]!} />}
    </div>
  ))
}

/** Enough to tell defects from deliveries. */
const LINES_SHOWN = 4
/**
 * Further names shrink to a mark: files a, b, c and d are told as 'a, b, c…'.
 */
const FILES_SHOWN = 3

function DoubtfulList({ list, held }: { list: string; held: HeldRegister[] }) {
  const t = useText()
  // The sample lines and the count come from the last workbook of the group, the names from all of
  // them. A group has at least one entry, so the assertion holds.
  const { rows } = held.at(-1)!
  const names = held.map(({ file }) => file)
  const files = names.slice(0, FILES_SHOWN).join(', ') + (names.length > FILES_SHOWN ? '…' : '')

  function answer(isRegister: boolean): void {
    if (isReadOnly()) return
    // One answer covers the whole list. The number of imported actions is told only after a yes.
    const imported = answerList(list, isRegister)
    if (isRegister) toast(t('register.held.imported', { count: imported }), files, 'ok')
  }

  return (
    <Panel title={t('register.held.listTitle')} text={t('register.held.doubtful', { files, count: rows.length })}>
      <ul className="held-lines">
        {rows.slice(0, LINES_SHOWN).map(({ description, owner, deadline }, at) => (
          <li key={at}>
            {description}
            <span>{[owner, deadline && formatDate(deadline)].filter(Boolean).join(' · ')}</span>
          </li>
        ))}
      </ul>
      <Button onClick={() => answer(true)}>{t('register.held.isRegister')}</Button>
      <Button kind="plain" onClick={() => answer(false)}>
        {t('register.held.dismiss')}
      </Button>
    </Panel>
  )
}

function Held({ path, file, reason, samples, rows }: HeldRegister) {
  const t = useText()
  const [first = '', second = ''] = samples
  const count = rows.length

  function answer(convention: DateConvention | null): void {
    if (isReadOnly()) return
    // Null stands for not importing; the number that comes back is then left unused.
    const imported = resolveHeldRegister(path, convention)
    if (convention) toast(t('register.held.imported', { count: imported }), file, 'ok')
  }

  function example(convention: DateConvention): { example: string } {
    const day = workbookDate(first, convention)
    return { example: day ? formatDate(day) : first }
  }

  // With 23/04/2026 and 04/23/2026 in one workbook neither order of day and month fits both, so no
  // reading is offered.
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
