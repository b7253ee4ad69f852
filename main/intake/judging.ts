import type { IndexedFile } from '../../core/intakeRecords.ts'

/**
 * Hands a file on to be judged in the background. No model judges yet, so nothing comes of it. This is the place for it:
 * what a model finds out goes to the window as `onJudged`, under the file's `revisionOf`, while `stillWanted` says yes.
 */
export function judgeLater(
  _file: IndexedFile,
  _siteId: string | null,
  _stillWanted: () => boolean,
  _pass: 'index' | 'watch' = 'watch',
): void {}
