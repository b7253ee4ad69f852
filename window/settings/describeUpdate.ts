/*
 * Turns the state of the updater into one sentence for the settings. The first condition that
 * holds decides, and an error goes on to failureLine, which looks for a known reason before it
 * falls back on the message itself.
 */
import type { UpdateState } from '../../bridge/bridgeRecords.ts'
import { type FailureCode, forCode } from '../../core/failureCodes.ts'
import type { Translate } from '../../locales/text.ts'
import { plainReason } from '../store/explainFailure.ts'

const REASONS = {
  update_signature_invalid: 'notSigned',
  update_feed_invalid: 'notSigned',
  update_digest_mismatch: 'damaged',
  update_version_refused: 'refused',
  update_check_interrupted: 'interrupted',
  update_download_timeout: 'unreachable',
} as const satisfies Partial<Record<FailureCode, string>>

/** What the network and the disk say. */
const FOREIGN_REASONS = [
  [/^fetch failed|^HTTP \d+$|timeout$/, 'unreachable'],
  [/^(?:EACCES|EPERM|EROFS)\b/, 'readOnly'],
  [/^ENOSPC\b/, 'diskFull'],
] as const

/** The one sentence on updates. A version that is ready comes first, whatever a later check has said. */
export function updateLine(update: UpdateState | null, t: Translate): string {
  // A null state leaves every field undefined and so ends at the idle sentence.
  const { downloaded, available, outcome, message } = update ?? {}
  if (downloaded) return t('settings.update.downloaded', { version: downloaded })
  if (outcome === 'available' && available) return t('settings.update.available', { version: available })
  if (outcome === 'checking') return t('settings.update.checking')
  if (outcome === 'error') return failureLine(message ?? '', t)
  return t(outcome === 'up-to-date' ? 'settings.update.upToDate' : 'settings.update.idle')
}

function failureLine(message: string, t: Translate): string {
  if (message === 'update_configuration_missing') return t('settings.update.notConfigured')
  // Exact codes are tried first, then the patterns in order. "HTTP 503" gives unreachable, and
  // "EROFS: read-only file system" gives readOnly.
  const reason = forCode(REASONS, message) ?? FOREIGN_REASONS.find(([pattern]) => pattern.test(message))?.[1]
  // An unknown message is shown as it came, cut to 160 characters, unless plainReason has words
  // for it.
  const said = reason ? t(`settings.update.reason.${reason}`) : (plainReason(message) ?? message.slice(0, 160))
  return t('settings.update.error', { message: said })
}
