import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { KnownList, ListFile } from '../../../core/siteState.ts'
import { isHeld, orderOf } from '../../../core/workbook/following/listVersions.ts'
import { t } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { journal } from '../writeJournal.ts'

// What the journal says of workbooks whose lines stay out of the register.

/** Tells it once for each state of a file: it is read again with every pass over its folder. Part of a write. */
export function tellLeftOut(state: DeskState, file: IndexedFile, before: readonly KnownList[]): void {
  const savedAt = orderOf(file)
  const isOfState = ({ files }: KnownList) => files.some((one) => one.path === file.path && one.savedAt === savedAt)
  if (before.some(isOfState)) return
  const lists = state.folderLists.filter((list) => isOfState(list) && !list.isExport)
  const linesOf = (some: KnownList[]) =>
    some.flatMap(({ lines }) => lines.filter((line) => line.savedAt.startsWith(savedAt)))
  const { name } = file

  const held = lists.filter(isHeld)
  if (held.length > 0) {
    const samples = new Set(held.flatMap(({ dates }) => dates!.samples))
    const title = t('store.journal.registerHeld', { file: name, count: linesOf(held).length })
    journal(state, { kind: 'dossier', title, detail: [...samples].join(' · '), tools: ['Indexeur'] })
  }
  const out = lists.filter(({ isIn, kind }) => !isIn && kind !== 'other')
  if (out.some(({ answered }) => answered)) tellDismissed(state, name)
  const extracts = out.filter(({ answered, like }) => !answered && like?.isExtract)
  const whole = state.folderLists.find(({ id }) => id === extracts[0]?.like?.list)
  if (whole) {
    const title = t('store.journal.listExtract', { file: name })
    const detail = t('store.journal.listExtractDetail', { count: linesOf(extracts).length, list: fileOf(whole) })
    journal(state, { kind: 'dossier', title, detail, tools: ['Indexeur'] })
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
