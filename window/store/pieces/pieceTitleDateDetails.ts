import { ERROR_TOO_HEAVY } from '../../../core/fileSizeLimits.ts'
import type { FileSource, IndexedFile } from '../../../core/intakeRecords.ts'
import { localMoment, time } from '../interfaceDates.ts'
import { t } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { readableSize } from './formatFileSize.ts'
import { isUnreadable } from './unreadableFiles.ts'

/** A file whose date cannot have been takes that of its arrival. One that lay in the folder has none, and ends the feed. */
export function dateOf({ mode, today }: DeskState, file: IndexedFile, source: FileSource): string {
  if (mode !== 'real' || !file.date) return time(today)
  return localMoment(file.date) ?? (source === 'indexing' ? '' : time(today))
}

/** What a file is called in the dossier: a message by its subject, any other by its name. */
export function titleOf(name: string, subject?: string): string {
  const title = subject || name.replace(/\.[\p{L}\p{N}]+$/u, '').replace(/[_-]+/g, ' ')
  return title.trim() || name
}

/** Its particulars: how long and how large it is, whether it was read, and how it came. */
export function metaOf(state: DeskState, file: IndexedFile, source: FileSource): string {
  return [
    file.kind === 'photos' ? t('store.piece.onePhoto') : t('store.piece.pages', { count: file.pages }),
    readableSize(file.size),
    readingState(file),
    originOf(state, source),
  ]
    .filter(Boolean)
    .join(' · ')
}

function readingState(file: IndexedFile): string {
  if (file.error === ERROR_TOO_HEAVY) return t('store.piece.stateNotRead')
  if (file.toRead) return t(isUnreadable(file) ? 'store.piece.stateUnreadable' : 'store.piece.stateToRead')
  return file.text ? t('store.piece.stateIndexed') : ''
}

function originOf({ mode }: DeskState, source: FileSource): string {
  if (source === 'drop') return t('store.piece.originDropped')
  return t(
    source === 'local-folder' && mode === 'demo' ? 'store.piece.originLocalFolder' : 'store.piece.originSiteFolder',
  )
}
