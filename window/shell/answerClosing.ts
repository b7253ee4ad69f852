import { bridge } from '../store/bridge.ts'
import { resumeModelWork } from '../store/pieces/askModels.ts'
import { deskBusy, fileRecordings } from '../store/reports/keepFromQuitting.ts'
import { persistNow } from '../store/autosave.ts'

/** The window's half of closing: it says whether it may go, and saves before it says yes. */
export function startShutdownGuard(): void {
  bridge().onShutdown((request) => void prepare(request))
  bridge().onSessionEnd((request) => void storeAtOnce(request))
  bridge().onShutdownCancelled(() => {
    stop(false)
    // The main part has refused every reading meanwhile.
    resumeModelWork()
  })
}

async function prepare(request: number): Promise<void> {
  stop(true)
  const ready = deskBusy() === null && (await isSaved())
  if (!ready) stop(false)
  bridge().shutdownReady(request, ready)
}

/** The little time that is left goes to what was entered first. */
async function storeAtOnce(request: number): Promise<void> {
  stop(true)
  await isSaved()
  await fileRecordings()
  bridge().shutdownReady(request, await isSaved())
}

let left: HTMLElement | null = null

/** Nothing can be clicked or typed while the window is about to close. What was being typed is left, and so kept, first. */
function stop(stopped: boolean): void {
  if (stopped) {
    left = document.activeElement instanceof HTMLElement ? document.activeElement : null
    left?.blur()
  }
  document.body.inert = stopped
  if (!stopped) left?.focus()
}

async function isSaved(): Promise<boolean> {
  try {
    await persistNow()
    return true
  } catch {
    return false
  }
}
