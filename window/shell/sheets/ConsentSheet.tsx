/*
 * Asks for two separate consents and stores them together through recordTelemetryChoice. The
 * switches change local state alone; one button stores false for both whatever they show, the
 * other stores them as they stand. Escape or a click outside closes the sheet without storing
 * anything.
 */
import { useEffect, useRef, useState } from 'react'
import { MAKER_SITE } from '../../../core/makerAddresses.ts'
import { Button } from '../../look/Button.tsx'
import { Sheet } from '../../look/Sheet.tsx'
import { Switch } from '../../look/Switch.tsx'
import { currentLanguage, useText } from '../../store/interfaceLanguage.ts'
import { recordTelemetryChoice } from '../../store/settings/saveSettings.ts'
import { useEscape } from './useEscape.ts'

/** Asks once whether usage may be measured and errors reported. Both are off until the user says otherwise. */
export function ConsentSheet({ onClose }: { onClose: () => void }) {
  const t = useText()
  const [usage, setUsage] = useState(false)
  const [errors, setErrors] = useState(false)
  // Disables both buttons while a choice is being stored, so that a second press cannot send
  // another.
  const [busy, setBusy] = useState(false)
  const sheet = useRef<HTMLDivElement>(null)
  // Runs once after mounting, when the ref is filled.
  useEffect(() => sheet.current?.focus(), [])
  useEscape(onClose)

  // Takes the values as parameters instead of reading the switches, because the refusing button
  // has to pass false for both.
  async function answer(usageAnalytics: boolean, errorReports: boolean): Promise<void> {
    setBusy(true)
    try {
      await recordTelemetryChoice({ usageAnalytics, errorReports }, 'first_launch')
      // Reached only once the choice is stored; if storing fails, the sheet stays open.
      onClose()
    } finally {
      // Runs after a failure too, or the buttons would stay disabled and no second try would be
      // possible.
      setBusy(false)
    }
  }

  return (
    <Sheet
      ref={sheet}
      low
      width={760}
      over={t('consent.label')}
      title={t('consent.title')}
      intro={t('consent.intro')}
      onOutside={onClose}
      foot={
        <>
          <a href={`${MAKER_SITE}/${currentLanguage()}/privacy-policy`} target="_blank" rel="noreferrer">
            {t('consent.policy')}
          </a>
          <span className="gap" />
          <Button disabled={busy} onClick={() => void answer(false, false)}>
            {t('consent.without')}
          </Button>
          <Button kind="main" disabled={busy} onClick={() => void answer(usage, errors)}>
            {t('consent.with')}
          </Button>
        </>
      }
    >
      <div className="switches">
        <Switch title={t('consent.usage.title')} detail={t('consent.usage.detail')} on={usage} onSwitch={setUsage} />
        <Switch
          title={t('consent.errors.title')}
          detail={t('consent.errors.detail')}
          on={errors}
          onSwitch={setErrors}
        />
      </div>
    </Sheet>
  )
}
