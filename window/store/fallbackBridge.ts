/*
 * Implements the whole Bridge interface inside a browser page, with nothing behind it but one
 * settings variable held in a closure. Saving settings and accepting terms replace that variable,
 * and loading reads it. Other operations mostly resolve to fixed values, while refusals take two
 * forms: a rejected promise, or a result with ok false and a translated message. Mail is the
 * exception that acts, by sending the page to a mail address.
 */
import { mailAddress } from '../../bridge/mailtoAddress.ts'
import type { Bridge } from '../../bridge/operations.ts'
import type { OutgoingMail, UpdateState } from '../../bridge/bridgeRecords.ts'
import { emptyUsage } from '../../bridge/emptyUsage.ts'
import { refuse } from '../../core/failureCodes.ts'
import type { Settings } from '../../core/settings.ts'
import { DEFAULT_SETTINGS } from '../../core/defaultSettings.ts'
import type { Translate } from '../../locales/text.ts'

/**
 * The base for both update answers, which spread it and override single fields, so the constant
 * itself is never changed.
 */
const BROWSER_UPDATE: UpdateState = {
  current: 'dev',
  channel: 'latest',
  outcome: 'unknown',
  available: null,
  downloaded: null,
  checkedAt: null,
  message: null,
}

/**
 * What stands in for the main part when the page runs in an ordinary browser. Reads answer empty, what only the
 * application can do refuses, and the settings last as long as the page.
 */
export function fallbackBridge(t: Translate): Bridge {
  // Each change assigns a new object, so neither DEFAULT_SETTINGS nor settings that a caller
  // received earlier are altered.
  let settings: Settings = { ...DEFAULT_SETTINGS }
  const answer = async <T>(value: T): Promise<T> => value
  // A function rather than a string, so the text is looked up when a refusal is needed, not when
  // the bridge is built.
  const appOnly = (): string => t('store.browser.appOnly')
  const nativeOnly = (): string => t('store.browser.nativeOnly')
  // Being async, it rejects instead of throwing at the call, and Promise<never> fits whatever
  // result type an operation declares.
  const unavailable = async (message: string): Promise<never> => {
    throw new Error(message)
  }
  // Subscribing returns a function, as a real subscription would, so callers can unsubscribe
  // without checking; the listener itself is dropped.
  const unheard = () => () => {}

  return {
    native: false,
    platform: 'web',
    filePath: () => '',
    shutdownReady() {},

    onShutdown: unheard,
    onSessionEnd: unheard,
    onShutdownCancelled: unheard,
    onFetch: unheard,
    onFile: unheard,
    onFileLeft: unheard,
    onIndexed: unheard,
    onJudged: unheard,
    onIndexingDone: unheard,
    onCaughtUp: unheard,
    onWatched: unheard,
    onBeat: unheard,
    onUpdate: unheard,
    onBulletins: unheard,

    loadState: () => answer(null),
    saveState: () => answer(false),
    changeState: () => answer({ made: false }),
    deleteState: () => answer(false),

    listSites: () => answer([]),
    openSite: () => answer(null),
    createTutorial: () => answer(null),
    archiveSite: () => answer({ ok: false, reason: 'unsupported' }),
    reconnectSite: () => answer({ ok: false, reason: 'unsupported' }),
    recordingSite: () => answer(true),
    indexSite: () => answer({ total: 0 }),
    watchSite: () => answer(false),
    renameSite: () => answer(false),
    deleteSite: () => answer(false),
    exportSite: () => answer(null),
    exportArchivedRegister: () => answer(null),
    exportArchivedReport: () => answer(null),

    openFile: () => answer(''),
    reveal: () => answer(false),
    logEntry: () => answer(false),
    quit: () => answer(true),
    info: () => answer({ version: 'dev', platform: 'web', journal: null, locale: browserLanguage() }),

    loadSettings: () => answer(settings),
    saveSettings(patch, key) {
      // Only a string says something about the key: 'sk-1' sets keySet to true and '' sets it to
      // false, while undefined spreads nothing and keeps the former value. The key itself is not
      // stored, only whether there is one.
      settings = { ...settings, ...patch, ...(typeof key === 'string' && { keySet: key !== '' }) }
      return answer(settings)
    },
    acceptTerms(version, language) {
      const termsAccepted = { version, language, at: new Date().toISOString(), appVersion: '0.0.0' }
      settings = { ...settings, termsAccepted }
      return answer(settings)
    },
    saveTerms: () => answer(null),

    modelConfigured: () => answer(false),
    modelTurn: async () => {},
    // refuse does not return; the async wrapper turns its throw into a rejection, which callers
    // awaiting the promise can catch.
    rewriteWithModel: async () => refuse('navigateur'),
    prepareReview: async () => {},
    demoWithModel: () => unavailable(appOnly()),
    // Unlike demoWithModel, this resolves, so the caller finds the message in error rather than in
    // a catch.
    testModel: () => answer({ ok: false, id: '—', ms: 0, error: appOnly() }),
    signInModel: () => answer({ ok: false, error: nativeOnly() }),
    cancelSignInModel: () => answer({ ok: true }),
    missingModel: () => answer(null),
    proposeConnection: () => answer({ ok: false, error: nativeOnly() }),
    activateModel: () => answer({ ok: false, error: nativeOnly() }),
    readModelAccount: () => answer(null),
    assignTreatment: () => answer({ ok: false, error: nativeOnly() }),
    connectModel: () => answer({ ok: false, error: nativeOnly() }),

    readPiece: () => answer(null),
    judgeKind: () => answer('pending'),
    extractCommitments: () => answer([]),
    readFiles: () => answer([]),

    // The result tells whether the page had a location to send to the mail address, not whether a
    // mail was sent.
    composeMail: (_siteId, mail) => answer(openMailClient(mail)),
    microsoftAccount: () => answer(null),
    connectMicrosoft: () => unavailable(nativeOnly()),
    disconnectMicrosoft: () => answer(false),
    mailFolders: () => answer([]),
    linkMail: () => answer(false),
    fetchMail: (siteId) => answer({ siteId, newCount: 0 }),
    trackMail: () => answer(false),
    sendMail: () => answer(false),

    pickAudio: () => answer(null),
    requestMicrophone: () => answer(true),
    saveAudio: () => answer(''),
    recordConsent: () => answer(''),
    transcribe: async () => refuse('navigateur'),
    stopTranscribing: () => answer(undefined),
    extractReport: async () => refuse('navigateur'),
    filedReports: () => answer([]),
    loadReport: () => answer(null),
    printReport: () => answer(''),
    reportIssued: () => answer({ ordinal: null, count: 0 }),
    exportRegister: () => answer(null),

    pickFolder: () => answer(null),
    watchFolder: () => answer(null),
    stopWatching: () => answer(true),

    // The address is read at each call. With update=1 in the query, version 0.3.0 appears as
    // downloaded; checkForUpdate ignores the query and answers that the page is up to date.
    updateState: () => answer(hasWaitingUpdate() ? { ...BROWSER_UPDATE, downloaded: '0.3.0' } : BROWSER_UPDATE),
    checkForUpdate: () => answer({ ...BROWSER_UPDATE, outcome: 'up-to-date' }),
    installUpdate: () => answer(false),
    bulletins: () => answer([]),

    telemetryStatus: () => answer({ configured: false, installId: null, queued: 0, lastSentAt: null, lastError: null }),
    // The choice is not written to settings: the defaults are returned, and a later loadSettings
    // still gives what was saved before.
    telemetryConsent: () => answer(DEFAULT_SETTINGS),
    diagnostics: () => answer([]),
    trackUi: () => answer(undefined),
    reportError: () => answer(false),
    exportDiagnostics: () => answer({ path: '', json: '{}' }),
    composeFeedback: () => answer(false),
    // The requested period is echoed with empty totals, and an omitted kind becomes null.
    usageMonthly: ({ from, to, kind }) =>
      answer({ from, to, kind: kind ?? null, total: emptyUsage('all'), byKind: [], byModel: [], unrecorded: 0 }),
  }
}

function browserLanguage(): string {
  // French is the answer where no navigator exists, as may happen outside a browser.
  return typeof navigator === 'undefined' ? 'fr' : navigator.language
}

/** For looking at the notice that an update waits. */
function hasWaitingUpdate(): boolean {
  // The text is sought anywhere in the query, so ?demo&update=1 counts too; without a location the
  // answer is false.
  return typeof location !== 'undefined' && location.search.includes('update=1')
}

function openMailClient(mail: OutgoingMail): boolean {
  if (typeof location === 'undefined') return false
  location.href = mailAddress(mail, 'web')
  return true
}
