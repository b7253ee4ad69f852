/*
 * Builds the two handlers through which a user reports to the maker, tied together by the set of
 * exported paths. exportDiagnostics writes a size-limited JSON file and enters its path there;
 * composeFeedback attaches or names a file only if its path is in that set. Installation numbers
 * come from the service, which can still cite retired ones after consent has ended.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Handlers } from '../../bridge/operations.ts'
import type { DiagnosticRecord } from '../../bridge/bridgeRecords.ts'
import { localDay } from '../../core/dates.ts'
import { refuse } from '../../core/failureCodes.ts'
import { FEEDBACK_ADDRESS } from '../../core/makerAddresses.ts'
import { openMail } from '../app/mailProgram.ts'
import { shell } from '../app/runningShell.ts'
import { tm } from '../app/lookUpText.ts'
import type { Telemetry } from './sendTelemetryRegularly.ts'
import type { TelemetryDependencies } from './telemetryInterface.ts'

const EXPORT_MAX_BYTES = 256 * 1024
/**
 * Counted in UTF-16 units and before trimming. A longer message is cut, not refused.
 */
const LONGEST_MESSAGE = 20_000

/** What the user sends to the maker: a message, and a file that tells how the application is doing. */
export function feedbackRequests(service: Telemetry, tools: TelemetryDependencies) {
  const { settings, language, allowPath, sendMail } = tools
  /** Nothing else can be attached, whatever the window names. */
  const exported = new Set<string>()

  // Expects the oldest diagnostics first, because it shortens the list from the front until the
  // text fits. With no diagnostics left it returns the text whatever its size, which ends the
  // recursion.
  function exportText(includeInstallId: boolean, diagnostics: DiagnosticRecord[]): string {
    const { usageAnalytics, errorReports, telemetryInstallId: installId } = settings()
    // The current number has a key of its own and must not appear among the retired ones too.
    const retiredInstallIds = service.citableInstallIds().filter((id) => id !== installId)
    const content = {
      generatedAt: new Date().toISOString(),
      app: { version: shell().version, os: process.platform, arch: process.arch, language: language() },
      ...(includeInstallId && installId && { installId }),
      ...(includeInstallId && retiredInstallIds.length > 0 && { retiredInstallIds }),
      telemetry: { usageAnalytics, errorReports, queued: service.status().queued },
      diagnostics,
    }
    const json = JSON.stringify(content, null, 2)
    if (Buffer.byteLength(json) <= EXPORT_MAX_BYTES || diagnostics.length === 0) return json
    // Rounding up drops at least one record: for a single one, ceil(0.5) is 1 and leaves none.
    // Rounding down would drop 0 and recurse without end.
    return exportText(includeInstallId, diagnostics.slice(Math.ceil(diagnostics.length / 2)))
  }

  function installIdLine(): string[] {
    // Only the first number is cited. Whether the settings still hold one decides if it is worded
    // as current or retired.
    const [id] = service.citableInstallIds()
    if (!id) return []
    return [tm(settings().telemetryInstallId ? 'main.feedback.installId' : 'main.feedback.retiredInstallId', { id })]
  }

  return {
    exportDiagnostics(includeInstallId) {
      const json = exportText(Boolean(includeInstallId), service.diagnostics().reverse())
      const folder = join(service.folder, 'exports')
      const path = join(folder, `quillbeam-diagnostics-${localDay(new Date())}.json`)
      mkdirSync(folder, { recursive: true, mode: 0o700 })
      writeFileSync(path, json, { mode: 0o600 })
      allowPath(path)
      // Reached only if the write succeeded. The set lives as long as these handlers, so a file
      // exported by an earlier run has to be exported again before it can be sent.
      exported.add(path)
      return { path, json }
    },

    async composeFeedback({ channel, message, includeInstallId, ...draft }) {
      // A value that is no string counts as no file, while an empty string is a path that was not
      // exported and is refused.
      const exportPath = typeof draft.exportPath === 'string' ? draft.exportPath : null
      if (exportPath !== null && !exported.has(exportPath)) refuse('chemin_non_autorise')
      // Narrowed to two values, since the kind becomes part of a text key and is also tracked.
      const kind = draft.kind === 'idea' ? 'idea' : 'bug'
      const mail = { to: FEEDBACK_ADDRESS, subject: `[Quillbeam ${shell().version}] ${tm(`main.feedback.${kind}`)}` }
      const lines = [
        String(message ?? '')
          .slice(0, LONGEST_MESSAGE)
          .trim(),
        '',
        `— Quillbeam ${shell().version} · ${process.platform} ${process.arch}`,
        ...(includeInstallId ? installIdLine() : []),
      ]
      if (channel === 'graph') {
        await sendMail({ ...mail, body: lines.join('\n'), ...(exportPath && { attachments: [exportPath] }) })
      } else {
        // A mail client takes no file from an address: the last line names it for the user.
        if (exportPath) lines.push(tm('main.feedback.attach', { path: exportPath }))
        await openMail({ ...mail, body: lines.join('\n') })
      }
      // A failed sending or opening throws before this, so it is not counted.
      service.track('feedback_sent', { kind })
      return true
    },
  } satisfies Partial<Handlers>
}
