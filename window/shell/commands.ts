/*
 * Turns command ids into actions: showing a view, toggling the palette, rereading or resetting a
 * site, letting demonstration pieces arrive or launching a scene. Keys become an id in commandOf,
 * the menu sends its ids through onBeat, and both end in play, which reads the state of the site
 * before it chooses. The check for a sheet that waits for an answer is made in followCommands, not
 * in play, so a direct call of play goes past it.
 */
import type { Piece } from '../../core/siteRecords.ts'
import { bridge } from '../store/bridge.ts'
import { emailArrival, fieldArrival } from '../store/demo/demoArrivals.ts'
import { t } from '../store/interfaceLanguage.ts'
import { reset, tellNotLoaded } from '../store/opening/openArchiveOrDeleteSite.ts'
import { reindex } from '../store/pieces/rereadFolder.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { isScene, isView } from './screenRequests.ts'
import { confirm, getScreen, launch, show, togglePalette } from './openScreen.ts'
import { answerPending } from './sheets/termsAndConsentDue.ts'
import { openNewSite } from './openNewSite.ts'

/**
 * These do nothing while the site is frozen, not even raise a notice. Views, settings, feedback
 * and ouvrir-chantier are left out and still run.
 */
const SILENT_WHEN_FROZEN = new Set(['reset', 'reindexer', 'field', 'email', 'report', 'palette'])

/** Runs a command of the menu, the keys or the search window. */
export async function play(id: string): Promise<void> {
  const { frozen, mode } = getState()
  if (frozen && SILENT_WHEN_FROZEN.has(id)) return
  // Comes before the switch, so outside the demonstration a scene gets no further than this
  // notice.
  if (isScene(id) && mode !== 'demo') return toast(t('shell.toast.demoScene'), t('shell.toast.demoSceneDetail'))
  if (id.startsWith('view:')) {
    const view = id.slice('view:'.length)
    // An unknown name is dropped without a word: view:nowhere leaves the screen as it is.
    if (isView(view)) show(view)
    return
  }
  switch (id) {
    case 'palette':
      // In the application the demonstration site has none; it must not open later either.
      return bridge().native && mode === 'demo' ? undefined : togglePalette()
    case 'settings':
      return show('settings')
    case 'feedback':
      return show('settings', { section: 'settings-feedback' })
    case 'reset':
      return beginAgain()
    case 'ouvrir-chantier':
      return openNewSite()
    case 'reindexer':
      if (await reindex(true)) toast(t('shell.toast.folderReread'), t('shell.toast.reindexedDetail'))
      return
    case 'field':
      show('dossier')
      return tellField(fieldArrival())
    case 'email':
      show('dossier')
      return tellEmail(emailArrival())
    case 'ocr-note':
    case 'ocr-slip':
    case 'pilot':
    case 'agent':
    case 'report':
      return launch({ id })
  }
}

async function beginAgain(): Promise<void> {
  const { mode, site, catalog } = getState()
  if (mode === 'real') {
    // One translated string holds both parts, separated by an empty line: "A\n\nB" gives title A
    // and text B. Anything after a second empty line would be lost.
    const [title = '', text = ''] = t('shell.reset.confirm', { name: site.name }).split('\n\n')
    // Another site may have been opened while the question stood. The reset would then hit a site
    // nobody was asked about, so it is given up.
    if (!(await confirm({ title, text, yes: t('shell.reset.yes') })) || getState().site.id !== site.id) return
  }
  try {
    await reset()
  } catch {
    // Searches the catalog as it was before the reset; a site that is not listed there is passed
    // on as undefined.
    return tellNotLoaded(catalog.find(({ id }) => id === site.id))
  }
  launch({ id: 'reset' })
  if (mode === 'real') toast(t('shell.toast.folderReread'), t('shell.toast.siteRereadDetail'))
  else toast(t('shell.toast.demoReset'), t('shell.toast.demoResetDetail'))
}

function tellField(pieces: Piece[]): void {
  if (pieces.length === 0) return toast(t('shell.toast.alreadyArrived'), t('shell.toast.alreadyArrivedDetail'))
  const refs = pieces.map((piece) => piece.ref).join(' + ')
  toast(t('shell.toast.fieldArrived'), t('shell.toast.fieldArrivedDetail', { refs }), 'field')
}

function tellEmail(piece: Piece | null): void {
  if (!piece) return toast(t('shell.toast.alreadyReceived'), t('shell.toast.alreadyReceivedDetail'))
  const { author = '', title } = piece
  toast(t('shell.toast.emailRead'), t('shell.toast.emailReadDetail', { author, title }), 'email')
}

/**
 * The names are those of event.code, the place of a key rather than its character, because with
 * shift held a digit key types something else.
 */
const SCENE_KEYS: Record<string, string> = {
  Digit1: 'field',
  Digit2: 'ocr-note',
  Digit3: 'ocr-slip',
  Digit4: 'email',
  Digit5: 'pilot',
  Digit6: 'agent',
  Digit7: 'report',
  KeyR: 'reset',
}

/** Listens to the keys and to the menu, except while a sheet waits for an answer. */
export function followCommands(): () => void {
  const run = (id: string): void => {
    if (!answerPending(getState(), getScreen())) void play(id)
  }
  const onKey = (event: KeyboardEvent): void => {
    const id = commandOf(event)
    // Tested before preventDefault as well as in run: a key that names no command, or is pressed
    // while a sheet waits, keeps its usual effect in the browser.
    if (!id || answerPending(getState(), getScreen())) return
    event.preventDefault()
    run(id)
  }
  addEventListener('keydown', onKey)
  const off = bridge().onBeat(run)
  return () => {
    removeEventListener('keydown', onKey)
    off()
  }
}

function commandOf({ ctrlKey, metaKey, shiftKey, altKey, key, code }: KeyboardEvent): string | undefined {
  // Alt rules a key out, since Windows reports AltGr as Ctrl and Alt together and typing a
  // character with it must not run a command.
  if (!(ctrlKey || metaKey) || altKey) return undefined
  // In the application the menu has these.
  if (shiftKey && code in SCENE_KEYS) return bridge().native ? undefined : SCENE_KEYS[code]
  // With shift or caps lock the key is "K", hence the lower case. Ctrl+Shift+K therefore toggles
  // the palette too.
  if (key.toLowerCase() === 'k') return 'palette'
  return key === ',' ? 'settings' : undefined
}
