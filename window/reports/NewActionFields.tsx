import { Check } from 'lucide-react'
import { memo, useMemo, useState } from 'react'
import { isCompleteDate } from '../../core/reports/missingDeadlines.ts'
import type { ActionEntry } from '../../core/siteRecords.ts'
import { whoIsMeant } from '../../core/register/whoIsMeant.ts'
import { Button } from '../look/Button.tsx'
import { DayField } from '../look/DayField.tsx'
import { Cells, Field, TextArea } from '../look/Field.tsx'
import { handOnFocus } from '../look/handOnFocus.ts'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { usePeople } from '../store/register/usePeople.ts'
import { type ActionChange, removeNewAction, updateNewAction } from './correctDraft.ts'
import './NewActionFields.css'

interface NewActionFieldsProps {
  siteId: string
  action: ActionEntry
  shownRef: string
  /** The tutorial leads to its owner. */
  first: boolean
  /** Confirmed to need no deadline. */
  undated: boolean
  confirmUndated: (ref: string, confirmed: boolean) => void
}

export function newActionId(ref: string): string {
  return `draft-${ref}`
}

/** One action that the meeting opened, before it enters the register. */
export const NewActionFields = memo(function NewActionFields(props: NewActionFieldsProps) {
  const { siteId, action, shownRef, first, undated, confirmUndated } = props
  const t = useText()
  const { ref, deadline = '' } = action
  const dated = isCompleteDate(deadline)
  /** The field forgets what was half typed into it. */
  const [cleared, setCleared] = useState(0)
  const update = (change: ActionChange): void => updateNewAction(siteId, ref, change)
  const named = (field: 'description' | 'owner' | 'trade' | 'deadline') => {
    const label = t(`register.field.${field}`)
    return { 'aria-label': `${label} ${shownRef}`, ...(field !== 'description' && { label }) }
  }

  function toggleUndated(): void {
    confirmUndated(ref, !undated)
    update({ deadline: '' })
    setCleared(cleared + 1)
  }

  function setDay(day: string): void {
    if (day !== deadline) update({ deadline: day })
    if (day && undated) confirmUndated(ref, false)
  }

  return (
    <div className="draft-action" id={newActionId(ref)} ref={handOnFocus}>
      <b>{shownRef}</b>
      <TextArea
        {...named('description')}
        value={action.description}
        onChange={(event) => update({ description: event.target.value.replaceAll('\n', ' ') })}
      />
      <Cells>
        <Field
          {...named('owner')}
          data-first-owner={first || undefined}
          value={action.owner}
          onChange={(event) => update({ owner: event.target.value })}
        />
        <Field
          {...named('trade')}
          value={action.tradeCode}
          onChange={({ target }) => update({ tradeCode: inCapitals(target) })}
        />
        <DayField
          key={cleared}
          {...named('deadline')}
          alone
          value={dated ? deadline : ''}
          missing={!dated && !undated}
          onDay={setDay}
        />
      </Cells>
      <WhoIsIt of={action} onName={(owner) => update({ owner })} />
      <div className="draft-action-buttons">
        <Button
          small
          about={shownRef}
          icon={undated ? Check : undefined}
          aria-pressed={undated}
          title={t('report.sheet.noDeadlineHint')}
          onClick={toggleUndated}
        >
          {t('report.sheet.noDeadline')}
        </Button>
        <Button small kind="plain" about={shownRef} onClick={() => removeNewAction(siteId, ref)}>
          {t('report.sheet.remove')}
        </Button>
      </div>
    </div>
  )
})

/** Several people may be called as the meeting called somebody. */
function WhoIsIt({ of: { owner, tradeCode }, onName }: { of: ActionEntry; onName: (owner: string) => void }) {
  const t = useText()
  const people = usePeople()
  const meant = useMemo(() => whoIsMeant(people, { name: owner, tradeCode }), [people, owner, tradeCode])
  if (meant.length < 2) return null
  return (
    <p className="draft-owners second-line">
      <span>{typeset(t('report.sheet.severalCalled', { name: owner }))}</span>
      {meant.map(({ company, contact, ours }) => (
        <Button key={company} kind="link" onClick={() => onName(ours ? contact : company)}>
          {[contact, company].filter(Boolean).join(' · ')}
        </Button>
      ))}
    </p>
  )
}

/** Changed in the field itself, so that the caret stays where it is. */
function inCapitals(field: HTMLInputElement): string {
  const { selectionStart, selectionEnd } = field
  const capitals = field.value.toUpperCase()
  field.setRangeText(capitals, 0, field.value.length)
  field.setSelectionRange(selectionStart, selectionEnd)
  return capitals
}
