import type { Bridge, QuillbeamBridge } from '../../bridge/operations.ts'
import type { PageGlobals } from '../../bridge/pageBridge.ts'
import { createDocuments } from '../../bridge/sendChangedRecords.ts'
import { messageOf } from '../../core/failureCodes.ts'
import { afterNextFrame } from './afterNextFrame.ts'
import { fallbackBridge } from './fallbackBridge.ts'
import { t } from './interfaceLanguage.ts'

declare global {
  interface Window extends PageGlobals {
    /** Put there by the desktop shell before the page's first script. */
    quillbeam?: QuillbeamBridge
  }
}

let handle: Bridge | undefined

/** The window's only road to the main part. In an ordinary browser page an inert substitute answers. */
export function bridge(): Bridge {
  handle ??= window.quillbeam ? { ...window.quillbeam, ...documentCalls(), native: true } : fallbackBridge(t)
  return handle
}

/** Documents take a road of their own, on which only what changed travels. */
function documentCalls(): Partial<QuillbeamBridge> {
  const calls = window.takeSliceCalls?.()
  if (!calls) return {}
  const { load, save, change } = createDocuments(calls, { fixed: true, pause: afterNextFrame })
  // Where a record is missing or unreadable, the main part looks at the whole document, and knows what to do.
  const loadState = (siteId: string): ReturnType<typeof load> =>
    load(siteId).catch(() => window.quillbeam!.loadState(siteId))
  return { loadState, saveState: save, changeState: change }
}

/** What an operation failed with: a code of the main part, or the text of a foreign error. */
export function failureText(error: unknown): string {
  return messageOf(error)
    .replace(/^Error invoking remote method '[^']*': /, '')
    .replace(/^Error: /, '')
}
