import { useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { Switch } from '../look/Switch.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { recordTelemetryChoice } from '../store/settings.ts'
import { useDemo } from '../store/state.ts'
import { LocalOnly } from './LocalOnly.tsx'
import { Section } from './Section.tsx'

/** What may leave this machine: the two measures of the first day, and whether models may work elsewhere. */
export function PrivacySection({ api }: { api: Bridge }) {
  const t = useText()
  const usageAnalytics = useDemo((state) => state.settings.usageAnalytics)
  const errorReports = useDemo((state) => state.settings.errorReports)
  const [busy, setBusy] = useState(false)
  const [configured, setConfigured] = useState(true)
  useEffect(() => void api.telemetryStatus().then((status) => setConfigured(status.configured)), [api])

  async function choose(changed: { usageAnalytics?: boolean; errorReports?: boolean }): Promise<void> {
    setBusy(true)
    try {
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
      {!configured && <p className="settings-hint">{typeset(t('settings.privacy.notConfigured'))}</p>}
    </Section>
  )
}
