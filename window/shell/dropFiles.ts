import { useEffect, useState } from 'react'
import type { IndexedFile } from '../../core/intakeRecords.ts'
import { bridge, failureText } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import { failureWords } from '../store/pieces/fileFailures.ts'
import { addGradually } from '../store/pieces/folderEvents.ts'
import { nominalFile } from '../store/pieces/droppedInBrowser.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { getScreen, show } from './openScreen.ts'
import { answerPending } from './sheets/termsAndConsentDue.ts'

/** So many dropped files are read in one request. */
const FILES_PER_REQUEST = 50
/** So many of them are named in the notice that follows. */
const NAMED_FILES = 10

/** Takes files that are dropped anywhere on the window. Answers whether some are being dragged over it. */
export function useDropping(): boolean {
  const [dragging, setDragging] = useState(false)
  useEffect(() => {
    const over = (event: DragEvent): void => {
      if (event.dataTransfer?.types.includes('Files')) setDragging(!answerPending(getState(), getScreen()))
    }
    // Leaving the window itself names no element that is entered.
    const leave = (event: DragEvent): void => {
      if (event.relatedTarget === null) setDragging(false)
    }
    const drop = (event: DragEvent): void => {
      setDragging(false)
      void take([...(event.dataTransfer?.files ?? [])])
    }
    addEventListener('dragover', over)
    addEventListener('dragleave', leave)
    addEventListener('drop', drop)
    return () => {
      removeEventListener('dragover', over)
      removeEventListener('dragleave', leave)
      removeEventListener('drop', drop)
    }
  }, [])
  return dragging
}

/** A file that nobody takes must not open in place of the window, whatever the window shows. */
export function keepPageOnDrop(): void {
  for (const kind of ['dragover', 'drop'] as const) addEventListener(kind, (event) => event.preventDefault())
}

async function take(files: File[]): Promise<void> {
  const state = getState()
  if (files.length === 0 || state.frozen || answerPending(state, getScreen())) return
  const siteId = state.site.id
  show('dossier')
  const read = bridge().native ? await readAll(files, siteId) : files.map(({ name, size }) => nominalFile(name, size))
  const pieces = await addGradually(read, 'drop', siteId)
  if (pieces.length === 0) return
  const named = pieces.slice(0, NAMED_FILES).map(({ ref, title }) => `${ref} ${title}`)
  const detail = [...named, ...(pieces.length > NAMED_FILES ? ['…'] : [])].join(' · ')
  toast(t('shell.toast.dropped', { count: pieces.length }), detail, 'ok')
}

async function readAll(files: File[], siteId: string): Promise<IndexedFile[]> {
  const paths = files.map((file) => bridge().filePath(file)).filter(Boolean)
  const read: IndexedFile[] = []
  try {
    for (let at = 0; at < paths.length; at += FILES_PER_REQUEST) {
      read.push(...(await bridge().readFiles(siteId, paths.slice(at, at + FILES_PER_REQUEST))))
    }
  } catch (error) {
    const reason = failureText(error)
    const foreign = reason === 'chemin_non_autorise'
    toast(t('shell.toast.dropRefused'), foreign ? t('shell.toast.dropRefusedDetail') : failureWords(reason))
    return []
  }
  return read
}
