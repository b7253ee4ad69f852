import { useEffect } from 'react'
import { Button } from '../look/Button.tsx'
import { Field } from '../look/Field.tsx'
import { handOnFocus } from '../look/handOnFocus.ts'
import { Panel } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { fileBefore, nextReportNumber, readFiledReports } from '../store/reports/issueReport.ts'
import { useDesk } from '../store/state.ts'
import { updateNumber } from './correctDraft.ts'
import './ReportNumberField.css'

/** Where the number is given: the field or, on a later report, the button that takes the next one. */
export const NUMBER_FIELD = 'draft-number'

interface ReportNumberFieldProps {
  /** 0 as long as nobody has said it. */
  number: number
  /** Why it cannot be issued under that one. */
  wanting: string
}

/** The user can correct a first report's number. Later ones go on counting, past those that others have given. */
export function ReportNumberField({ number, wanting }: ReportNumberFieldProps) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const isFirst = useDesk((state) => state.reports.length === 0)
  const next = useDesk(nextReportNumber)
  const file = useDesk((state) => fileBefore(number, state))
  useEffect(() => void readFiledReports(), [site.id])
  return (
    <>
      {isFirst && (
        <Field
          id={NUMBER_FIELD}
          className="draft-number"
          label={t('report.sheet.number')}
          aria-label={t('report.sheet.number')}
          inputMode="numeric"
          maxLength={4}
          value={number || ''}
          missing={wanting !== ''}
          onChange={({ target }) => updateNumber(site, Number(target.value.replace(/\D/g, '')))}
        />
      )}
      {file && !wanting && (
        <p className="draft-number second-line">{typeset(t('report.sheet.numberAfterFile', { number, file }))}</p>
      )}
      {wanting && number > 0 && next && (
        <Panel ref={handOnFocus} title={t('report.sheet.numberTaken', { number })} text={wanting}>
          <Button id={isFirst ? undefined : NUMBER_FIELD} onClick={() => updateNumber(site, next)}>
            {t('report.sheet.takeNumber', { number: next })}
          </Button>
        </Panel>
      )}
    </>
  )
}
