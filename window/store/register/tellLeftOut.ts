import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { KnownList, ListFile } from '../../../core/siteState.ts'
import { isHeld } from '../../../core/workbook/following/listStates.ts'
import { t } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { journal } from '../writeJournal.ts'

/** What the journal says of a workbook whose lines stay out of the register. Part of a write. */
export function tellLeftOut(state: DeskState, { name, path }: IndexedFile, lists: readonly KnownList[]): void {
  const entry = { kind: 'dossier' as const, tools: ['Indexeur'] }
  const held = lists.filter(isHeld)
  if (held.length > 0) {
    const samples = new Set(held.flatMap(({ dates }) => dates!.samples))
    const count = held.flatMap(({ lines }) => lines).length
    const title = t('store.journal.registerHeld', { file: name, count })
    journal(state, { ...entry, title, detail: [...samples].join(' · ') })
  }
  if (lists.some(({ answered, isIn, kind }) => answered && !isIn && kind !== 'other')) tellDismissed(state, name)
  const original = state.folderLists.find(({ id }) => lists.some(({ copyOf }) => copyOf === id))
  // Of a workbook that the register follows, only a sheet is left out.
  if (original && original.files.at(-1)?.path !== path) {
    const title = t('store.journal.listCopy', { file: name })
    journal(state, { ...entry, title, detail: t('store.journal.listCopyDetail', { list: fileOf(original) }) })
  }
}

/** The user, or an earlier answer, keeps a workbook out. Part of a write. */
export function tellDismissed(state: DeskState, file: string): void {
  const title = t('store.journal.registerDismissed', { file })
  journal(state, { kind: 'dossier', title, detail: file, tools: ['Indexeur'] })
}

export function fileOf({ files }: { files: readonly Pick<ListFile, 'path'>[] }): string {
  const path = files.at(-1)?.path ?? ''
  return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1)
}
