import type { IssuanceAnnouncement } from '../../bridge/bridgeRecords.ts'
import { bridge, failureText } from '../store/bridge.ts'
import { markFirstIssued } from '../store/settings/firstStepsState.ts'

/** A report is counted once for each of its contents, however often it is announced. A refusal is only journalled. */
export async function announceIssued(issue: IssuanceAnnouncement): Promise<void> {
  try {
    const { ordinal } = await bridge().reportIssued(issue)
    if (ordinal === 'first') markFirstIssued(issue.siteId, issue.reportId)
  } catch (error) {
    await bridge()
      .logEntry('report:issued', failureText(error))
      .catch(() => {})
  }
}
