/*
 * Builds the two handlers through which a user reports to the maker. exportDiagnostics writes a
 * JSON file and returns its path and text, so that the window can show what was written.
 * composeFeedback later takes such a path back and sends the message by mailbox or hands it to the
 * mail client. Settings are read at each call, so a changed choice counts at once.
 */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { mailAddress } from '../../bridge/mail.ts'
import type { Handlers } from '../../bridge/operations.ts'
import { FEEDBACK_ADDRESS } from '../../core/settings.ts'
import { replaceFile } from '../app/files.ts'
import { shell } from '../app/platform.ts'
import { tm } from '../app/texts.ts'
import type { TelemetryDependencies, TelemetryService } from './telemetry.ts'

/** What the user sends to the maker: a message, and a file that tells how the application is doing. */
export function feedbackRequests(service: TelemetryService, tools: TelemetryDependencies) {
  const { settings, language, allowPath, sendMail } = tools
  return {
    async exportDiagnostics(includeInstallId) {
      const { usageAnalytics, errorReports, telemetryInstallId } = settings()
      const now = new Date()
      // The number gets in only if it was asked for and exists; otherwise the key is absent, not
      // null.
      const content = {
        generatedAt: now.toISOString(),
        app: { version: shell().version, os: process.platform, arch: process.arch, language: language() },
        ...(includeInstallId && telemetryInstallId && { installId: telemetryInstallId }),
        telemetry: { usageAnalytics, errorReports, queued: service.status().queued },
        diagnostics: service.diagnostics(),
      }
      const json = JSON.stringify(content, null, 2)
      const folder = join(shell().folder('userData'), 'telemetry', 'exports')
      mkdirSync(folder, { recursive: true, mode: 0o700 })
      // The name holds the day alone, so two exports on one day share a path.
      const path = join(folder, `quillbeam-diagnostics-${localDay(now)}.json`)
      await replaceFile(path, json)
      // Comes after the write, so a failed export allows no path.
      allowPath(path)
      return { path, json }
    },

    async composeFeedback({ kind, channel, message, includeInstallId, exportPath }) {
      const isIdea = kind === 'idea'
      const { telemetryInstallId: id } = settings()
      const subject = `[Quillbeam ${shell().version}] ${isIdea ? tm('main.feedback.idea') : tm('main.feedback.bug')}`
      // The cut comes before the trim, so leading spaces count towards the limit. A missing
      // message becomes an empty text.
      const lines = [
        String(message ?? '')
          .slice(0, 20_000)
          .trim(),
        '',
        `— Quillbeam ${shell().version} · ${process.platform} ${process.arch}`,
        ...(includeInstallId && id ? [tm('main.feedback.installId', { id })] : []),
      ]
      const mail = { to: FEEDBACK_ADDRESS, subject }
      if (channel === 'graph') {
        await sendMail({ ...mail, body: lines.join('\n'), ...(exportPath && { attachments: [exportPath] }) })
      } else {
        // A mail client takes no file from an address: the last line names it for the user.
        if (exportPath) lines.push(tm('main.feedback.attach', { path: exportPath }))
        await shell().desk.openAddress(mailAddress({ ...mail, body: lines.join('\n') }))
      }
      // Counted only once sending or opening has succeeded, since a rejection leaves the method
      // earlier.
      service.track('feedback_sent', { kind: isIdea ? 'idea' : 'bug' })
      return true
    },
  } satisfies Partial<Handlers>
}

function localDay(date: Date): string {
  // toISOString speaks in UTC, so the time is shifted first. At 00:30 on the 10th in UTC+2 the
  // offset is -120: subtracting it adds two hours to 22:30 on the 9th, and the 10th comes out.
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 10)
}
