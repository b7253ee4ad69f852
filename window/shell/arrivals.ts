import type { FileChangedEvent, FileIndexedEvent, FileJudgedEvent, IndexedFile } from '../../core/intakeRecords.ts'
import { DEMO_SITE_ID } from '../../core/settings.ts'
import { bridge } from '../store/bridge.ts'
import { addFiles, applyJudged, indexingDone, MAX_FILES_PER_BATCH, retryPendingKinds } from '../store/intake.ts'
import { t } from '../store/language.ts'
import { noteFetch, setMicrosoftAccount } from '../store/mail.ts'
import { setLocalFolder } from '../store/settings.ts'
import { refreshCatalog } from '../store/sites.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/toasts.ts'

// What the main part tells while it reads folders and fetches mail, brought to the open site.

const GATHER_MS = 100

/** The files of a pass come by the hundred: they are gathered, so that the site changes a few times and not at each. */
let gathered: IndexedFile[] = []
let gatheredFor = ''
/** Verdicts on gathered files: they wait until the file is in the dossier. */
let heldBack: FileJudgedEvent[] = []
let timer: ReturnType<typeof setTimeout> | undefined

/** Events without a site are about the folder linked to the demonstration site. */
function isOfOpenSite(siteId: string | null): boolean {
  return getState().site.id === (siteId ?? DEMO_SITE_ID)
}

function gather({ siteId, file }: FileIndexedEvent): void {
  if (!isOfOpenSite(siteId)) return
  if (siteId !== gatheredFor) handOver()
  gatheredFor = siteId
  gathered.push(file)
  timer ??= setTimeout(handOver, GATHER_MS)
}

function handOver(): void {
  clearTimeout(timer)
  timer = undefined
  const [files, verdicts] = [gathered, heldBack]
  gathered = []
  heldBack = []
  for (let at = 0; at < files.length; at += MAX_FILES_PER_BATCH) {
    addFiles(files.slice(at, at + MAX_FILES_PER_BATCH), 'indexing', gatheredFor)
  }
  for (const verdict of verdicts) if (isOfOpenSite(verdict.siteId)) applyJudged(verdict)
}

function judge(event: FileJudgedEvent): void {
  if (!isOfOpenSite(event.siteId)) return
  if (gathered.some(({ path }) => path === event.path)) heldBack.push(event)
  else applyJudged(event)
}

function takeChanged({ siteId, file }: FileChangedEvent): void {
  if (!isOfOpenSite(siteId)) return
  const [piece] = addFiles([file], 'local-folder', getState().site.id)
  if (!piece) return
  const values = { name: file.name, ref: piece.ref }
  toast(
    t('shell.toast.folder'),
    t(piece.inProgress ? 'shell.toast.fileToRead' : 'shell.toast.fileIndexed', values),
    'ok',
  )
}

export function followArrivals(): () => void {
  const desk = bridge()
  const subscriptions = [
    desk.onFile(takeChanged),
    desk.onIndexed(gather),
    desk.onJudged(judge),
    desk.onIndexingDone(({ siteId, total, paths }) => {
      handOver()
      if (siteId !== getState().site.id) return
      indexingDone(total, paths)
      void retryPendingKinds()
    }),
    desk.onWatched(({ siteId, path }) => {
      if (siteId === null) setLocalFolder(path)
    }),
    desk.onFetch(({ siteId, newCount, error }) => {
      if (siteId !== getState().site.id) return
      noteFetch(newCount, error)
      void refreshCatalog()
      if (newCount > 0) toast(t('shell.toast.mailFetched'), t('shell.toast.newMessage', { count: newCount }), 'ok')
    }),
  ]
  void desk.microsoftAccount().then(setMicrosoftAccount)
  return () => {
    handOver()
    for (const off of subscriptions) off()
  }
}
