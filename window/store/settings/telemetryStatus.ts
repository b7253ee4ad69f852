/*
 * Keeps the last answer of the main part: null until the first one, unchanged when a read fails.
 */
import { useEffect, useState } from 'react'
import type { TelemetryStatus } from '../../../bridge/bridgeRecords.ts'
import { bridge } from '../bridge.ts'
import { useDesk } from '../state.ts'

/** How the sending of measures stands; read anew whenever the user's consent changes. */
export function useTelemetryStatus(): TelemetryStatus | null {
  // Joined into one string, so that the effect compares it by value.
  const consent = useDesk(
    ({ settings }) => `${settings.usageAnalytics} ${settings.errorReports} ${settings.telemetryInstallId}`,
  )
  const [status, setStatus] = useState<TelemetryStatus | null>(null)
  useEffect(() => {
    // Cleared on cleanup: an answer that arrives after unmounting or a newer consent is dropped.
    let wanted = true
    bridge()
      .telemetryStatus()
      .then((read) => wanted && setStatus(read))
      .catch(() => {})
    return () => {
      wanted = false
    }
  }, [consent])
  return status
}
