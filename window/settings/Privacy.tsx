/*
 * Lets the user set the two telemetry choices, and shows the install id and how sending stands.
 * Both switches go through choose, which records the two choices together and locks them
 * meanwhile; LocalOnly writes its own setting and is not locked with them. InstallId offers to
 * copy the id or to ask by mail for erasure, and statusLine builds the closing paragraph.
 */
import { useEffect, useState } from 'react'
import { mailAddress } from '../../bridge/mailtoAddress.ts'
import type { TelemetryStatus } from '../../bridge/bridgeRecords.ts'
import { formatTime } from '../../core/dates.ts'
import { PRIVACY_ADDRESS } from '../../core/makerAddresses.ts'
import { Button } from '../look/Button.tsx'
import { Switch } from '../look/Switch.tsx'
import { typeset } from '../look/typeset.tsx'
import { bridge } from '../store/bridge.ts'
import { formatDateShort, localToday } from '../store/interfaceDates.ts'
import { t, useText } from '../store/interfaceLanguage.ts'
import { recordTelemetryChoice } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'
import { useTelemetryStatus } from '../store/settings/telemetryStatus.ts'
import { LocalOnly } from './ModelsOnThisMachineOnly.tsx'
import { Section, Setting } from './Section.tsx'

/** What may leave this machine: the two measures of the first day, and whether models may work elsewhere. */
export function PrivacySection() {
  const t = useText()
  const { usageAnalytics, errorReports, localOnly, telemetryInstallId } = useDesk((state) => state.settings)
  const status = useTelemetryStatus()
  // One mark for both switches: choose sends both values, so a second click before the first is
  // recorded could carry an outdated value along.
  const [busy, setBusy] = useState(false)

  async function choose(changed: { usageAnalytics?: boolean; errorReports?: boolean }): Promise<void> {
    setBusy(true)
    try {
      // The changed value is spread last and wins over the stored one. With both on, switching off
      // the reports records usageAnalytics true and errorReports false.
      await recordTelemetryChoice({ usageAnalytics, errorReports, ...changed }, 'settings')
    } finally {
      setBusy(false)
    }
  }

  return (
    <Section id="settings-privacy" title={t('settings.privacy.title')} tagline={t('settings.privacy.tagline')}>
      <Switch
        title={t('settings.privacy.usage')}
        detail={t('consent.usage.detail')}
        on={usageAnalytics}
        disabled={busy}
        onSwitch={(on) => void choose({ usageAnalytics: on })}
      />
      <Switch
        title={t('settings.privacy.errors')}
        detail={t('consent.errors.detail')}
        on={errorReports}
        disabled={busy}
        onSwitch={(on) => void choose({ errorReports: on })}
      />
      <LocalOnly />
      <InstallId id={telemetryInstallId} />
      <p className="settings-hint settings-status">{typeset(statusLine(localOnly, status))}</p>
    </Section>
  )
}

const COPIED_MS = 1500

function InstallId({ id }: { id: string | null }) {
  const t = useText()
  // Turns true only once the clipboard has accepted the id, so a refused copy is not announced as
  // done.
  const [copied, setCopied] = useState(false)
  // Puts the button's text back after 1500 ms. A second click within that time changes nothing in
  // the state, so the first timer keeps running. The cleanup stops it if the section goes away
  // earlier.
  useEffect(() => {
    if (!copied) return
    const timer = setTimeout(() => setCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [copied])
  const line = (
    <>
      <strong>{t('settings.privacy.id')}</strong>{' '}
      <span className={id ? 'file-name' : 'second-line'}>{id ?? t('settings.privacy.idNone')}</span>
    </>
  )
  return (
    <Setting line={line} hint={t('settings.privacy.idHint')}>
      {id && (
        <>
          <Button small onClick={() => void navigator.clipboard.writeText(id).then(() => setCopied(true))}>
            {t(copied ? 'settings.privacy.copied' : 'settings.privacy.copy')}
          </Button>
          <a className="button ordinary small" href={erasureRequest(id)}>
            {t('settings.privacy.erase')}
          </a>
        </>
      )}
    </Setting>
  )
}

function erasureRequest(id: string): string {
  const subject = t('settings.privacy.eraseSubject')
  // The id is written into the body, so the request names the data it is about.
  const mail = { to: PRIVACY_ADDRESS, subject, body: t('settings.privacy.eraseBody', { id }) }
  return mailAddress(mail, bridge().platform)
}

function statusLine(localOnly: boolean, status: TelemetryStatus | null): string {
  // Local models come first, whatever the telemetry status. The comparison with false is strict
  // because the status may still be null: that gives undefined and leads to the general hint, not
  // to the sentence for telemetry that is not configured.
  const leaves = localOnly ? 'localOnly' : status?.configured === false ? 'notConfigured' : 'hint'
  const sentences = [t(`settings.privacy.${leaves}`)]
  // A queue of zero adds no sentence. With three waiting and nothing sent yet, the paragraph has
  // two sentences: what leaves, and the queue.
  if (status?.queued) sentences.push(t('settings.privacy.queued', { count: status.queued }))
  if (status?.lastSentAt) {
    const at = `${formatDateShort(localToday(new Date(status.lastSentAt)))} ${formatTime(status.lastSentAt)}`
    sentences.push(t('settings.privacy.lastSent', { at }))
  }
  return sentences.join(' ')
}
