/*
 * Gathers the texts worded in many modules into one object with two levels, namespace and key,
 * then offers them under a single joined key. This happens twice from the same object: once in the
 * types, where Texts lists the full keys with the type of their pair, and once at load, where a
 * map is filled for pairOf to search. The object itself stays private to the module. Inside a
 * namespace the groups are spread one after another, so where two groups hold the same key, the
 * later one silently replaces the earlier, in the object and in its type alike.
 */
import { common } from './common.ts'
import { activateAndTry } from './connect/activateAndTry.ts'
import { costsAndPayer } from './connect/costsAndPayer.ts'
import { firstPage } from './connect/firstPage.ts'
import { guidePage } from './connect/guidePage.ts'
import { keyForm } from './connect/keyForm.ts'
import { connectionNotices, manageConnection } from './connect/manageConnection.ts'
import { openrouter } from './connect/openrouter.ts'
import { modelTest, technicalSettings } from './connect/technicalSettings.ts'
import { brokenScreen, crashesAndClosing } from './crashesAndClosing.ts'
import { databaseRepair } from './databaseRepair.ts'
import { demoScenes } from './demoScenes.ts'
import { dossierHomeAndFeed, sitePhases } from './dossierHomeAndFeed.ts'
import { exportedRegisterColumns } from './exportedRegisterColumns.ts'
import { feedback, feedbackMail } from './feedback.ts'
import { firmSettings, unnamedFirm, usualTitle } from './firmSettings.ts'
import { firstSteps } from './firstSteps.ts'
import { inbox } from './inbox.ts'
import { entries, journal } from './journal.ts'
import { documentLanguage, languageSettings } from './languageSettings.ts'
import { mailFailures, mailProgramFailures } from './mailFailures.ts'
import { measuresConsent } from './measuresConsent.ts'
import { menuEntries } from './menuEntries.ts'
import { modelMistakesPage } from './modelMistakesPage.ts'
import { modelSettings, modelStatus } from './modelSettings.ts'
import { connectingLocalOnly, localOnly } from './modelsOnThisMachineOnly.ts'
import { shellNotices, storeNotices } from './notices.ts'
import { otherFailures } from './otherFailures.ts'
import { localReading, pieceKinds, pieces, pieceView } from './pieces.ts'
import { proposalKinds, proposalResults, proposals } from './proposals.ts'
import { quickQuestionTexts } from './quickQuestionTexts.ts'
import { actionStates, changeReasons, register } from './register.ts'
import { releaseNotesSheet } from './releaseNotesSheet.ts'
import { failures, interruptions } from './report/failures.ts'
import { firstReportInvitation } from './report/firstReportInvitation.ts'
import { mailSubjectAndText } from './report/mailSubjectAndText.ts'
import { printedReport } from './report/printedReport.ts'
import { recordAndGenerate, recordingDialog } from './report/recordAndGenerate.ts'
import { recordingConsent } from './report/recordingConsent.ts'
import { reportKinds, reportList } from './report/reportList.ts'
import { reportRecipients, reviewAndIssue } from './report/reviewAndIssue.ts'
import { searchWindow } from './searchWindow.ts'
import { settings } from './settings.ts'
import { signInPages } from './signInPages.ts'
import { archiveAndReconnect, folderDialogs, readOnlySite, rereading } from './siteFolderAndArchive.ts'
import { siteSheet } from './siteSheet.ts'
import { termsSummary } from './termsSummary.ts'
import { treatments } from './treatments.ts'
import { tutorial } from './tutorial.ts'
import { updateInSettings, updateInStatusBar } from './updates.ts'
import { tutorialButton, windowBars } from './windowBars.ts'
import { worksheetHeadAndFoot } from './worksheetHeadAndFoot.ts'
import { reviewFailures, worksheetReview } from './worksheetReview.ts'
import type { Pair } from './pair.ts'

/**
 * Every text of the interface, by its namespace. A file is named after the place where its texts are read, and may word it
 * for several namespaces.
 *
 * What the store writes into a site's document (`store.…`) is never translated again. Where a text is known again later
 * (window/store/inEitherLanguage.test.ts), its old words go to former.ts when it is reworded.
 */
const catalogue = {
  common,
  language: languageSettings,
  labels: { ...actionStates, ...pieceKinds, ...proposalKinds, ...reportKinds, ...sitePhases, ...usualTitle },
  main: {
    ...crashesAndClosing,
    ...databaseRepair,
    ...exportedRegisterColumns,
    ...feedbackMail,
    ...folderDialogs,
    ...localReading,
    ...mailProgramFailures,
    ...menuEntries,
    ...modelTest,
    ...recordingDialog,
    ...signInPages,
  },
  shell: { ...brokenScreen, ...rereading, ...searchWindow, ...shellNotices, ...updateInStatusBar, ...windowBars },
  store: {
    ...changeReasons,
    ...entries,
    ...interruptions,
    ...mailFailures,
    ...modelStatus,
    ...pieces,
    ...proposalResults,
    ...readOnlySite,
    ...reportRecipients,
    ...reviewFailures,
    ...storeNotices,
    ...unnamedFirm,
  },
  dossier: {
    ...demoScenes,
    ...dossierHomeAndFeed,
    ...pieceView,
    ...proposals,
    ...quickQuestionTexts,
    ...worksheetHeadAndFoot,
    ...worksheetReview,
  },
  register,
  journal,
  site: siteSheet,
  firstSteps,
  lifecycle: archiveAndReconnect,
  inbox,
  notes: releaseNotesSheet,
  report: {
    ...failures,
    ...firstReportInvitation,
    ...mailSubjectAndText,
    ...printedReport,
    ...recordAndGenerate,
    ...recordingConsent,
    ...reportList,
    ...reviewAndIssue,
  },
  terms: termsSummary,
  consent: measuresConsent,
  settings: {
    ...connectionNotices,
    ...documentLanguage,
    ...feedback,
    ...firmSettings,
    ...localOnly,
    ...modelSettings,
    ...settings,
    ...technicalSettings,
    ...updateInSettings,
  },
  treatments,
  connect: {
    ...activateAndTry,
    ...connectingLocalOnly,
    ...costsAndPayer,
    ...firstPage,
    ...guidePage,
    ...keyForm,
    ...manageConnection,
    ...openrouter,
  },
  literacy: modelMistakesPage,
  tutorial: { ...tutorial, ...tutorialButton },
  failure: otherFailures,
}

/**
 * Puts the namespace and a dot before every string key of a part and keeps the type of its value.
 * With 'common' and a part that holds cancel, the result has the one key 'common.cancel'. A key
 * may hold dots of its own: 'activation.title' under 'connect' becomes 'connect.activation.title'.
 * The intersection with string drops number and symbol keys, which the template could not take as
 * they are. This must join names exactly as the loop below does, or the types would promise keys
 * that the map does not have.
 */
type Named<Namespace extends string, Part> = { [Key in keyof Part & string as `${Namespace}.${Key}`]: Part[Key] }

/** The same texts by their full key: `lifecycle.errors.busy`. */
export type Texts = Named<'common', typeof catalogue.common> &
  Named<'language', typeof catalogue.language> &
  Named<'labels', typeof catalogue.labels> &
  Named<'main', typeof catalogue.main> &
  Named<'shell', typeof catalogue.shell> &
  Named<'store', typeof catalogue.store> &
  Named<'dossier', typeof catalogue.dossier> &
  Named<'register', typeof catalogue.register> &
  Named<'journal', typeof catalogue.journal> &
  Named<'site', typeof catalogue.site> &
  Named<'firstSteps', typeof catalogue.firstSteps> &
  Named<'lifecycle', typeof catalogue.lifecycle> &
  Named<'inbox', typeof catalogue.inbox> &
  Named<'notes', typeof catalogue.notes> &
  Named<'report', typeof catalogue.report> &
  Named<'terms', typeof catalogue.terms> &
  Named<'consent', typeof catalogue.consent> &
  Named<'settings', typeof catalogue.settings> &
  Named<'treatments', typeof catalogue.treatments> &
  Named<'connect', typeof catalogue.connect> &
  Named<'literacy', typeof catalogue.literacy> &
  Named<'tutorial', typeof catalogue.tutorial> &
  Named<'failure', typeof catalogue.failure>

/**
 * Filled once while the module loads, and only read afterwards. One flat map makes a lookup a
 * single step and spares splitting a key at its dots, which would be ambiguous because keys hold
 * dots too.
 */
const flat = new Map<string, Pair>()
// A namespace added to the catalogue gets into the map by itself, but not into Texts, which needs
// its own line for it. Forgotten there, its texts would be found at run time while the type knew
// nothing of them.
for (const [namespace, part] of Object.entries(catalogue)) {
  // No entry overwrites another here: namespaces are distinct and hold no dot, so the part before
  // the first dot tells them apart, and a key stands once in its object. A doubled key has already
  // been lost in the spreads above. The cast is not checked at run time, so a value that is no
  // pair would pass unnoticed into the map.
  for (const [key, pair] of Object.entries(part)) flat.set(`${namespace}.${key}`, pair as Pair)
}

/**
 * Takes any string, not just a key of Texts, so it can serve keys put together at run time. The
 * key must be whole, namespace included: 'common.cancel' finds its pair, while 'cancel' alone
 * gives undefined. Nothing is thrown for an unknown key, so the caller has to deal with undefined.
 */
export function pairOf(key: string): Pair | undefined {
  return flat.get(key)
}
