import type { TranscriptionResult } from '../../bridge/bridgeRecords.ts'
import { codeIn, refuse } from '../../core/failureCodes.ts'
import { closedSince, composeReport } from '../../core/reports/draftFromMeeting.ts'
import { isCompleteDate } from '../../core/reports/missingDeadlines.ts'
import type { ReportSource } from '../../core/siteRecords.ts'
import { peopleOf } from '../../core/register/sitePeople.ts'
import { sortOpen } from '../../core/register/register.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import type { Settings } from '../../core/settings.ts'
import type { DraftSource, ReportDraft, Transcription } from '../../core/siteState.ts'
import { assembleTranscriptions, transcriptOf } from '../../core/reports/joinTranscripts.ts'
import { bridge, failureText } from '../store/bridge.ts'
import { documentLanguage, t } from '../store/interfaceLanguage.ts'
import { goesToSeat, modelIdentity, noteModelCall, treatmentPossible } from '../store/models/modelStatus.ts'
import { newDraftId, readReportDraft, updateReportDraft } from '../store/reports/reportDrafts.ts'
import { nextReportNumber } from '../store/reports/issueReport.ts'
import { retiredOf } from '../store/siteContext.ts'
import { peopleIn } from '../store/register/usePeople.ts'
import { coordinatorTitle } from '../store/firmAndCoordinator.ts'
import { getState, registerOf } from '../store/state.ts'
import { modelReason } from '../store/models/explainModelFailure.ts'
import { isModelError, reason } from './explainReportFailure.ts'
import { isRecording, isStopping } from './recordMeeting.ts'
import { coordinatorOf } from './reportSignature.ts'
import { LONGEST_TRANSCRIPT, lastWords } from './transcriptLength.ts'

// From a source to a composed draft. A run is tied to its draft's id: once that has changed, what it writes is dropped.

export const STEPS = ['transcription', 'extraction', 'rewrite'] as const

/** The first treatment that such a source needs and that cannot run. */
export function missingTreatment(settings: Settings, audio: boolean): 'report' | 'transcription' | null {
  if (!treatmentPossible(settings, 'report')) return 'report'
  return audio && !treatmentPossible(settings, 'transcription') ? 'transcription' : null
}

type Write = (patch: Partial<ReportDraft>) => boolean

/** Runs the three steps on the open site's draft. All that it reads of the site is read now. */
export async function launch(): Promise<void> {
  const state = getState()
  const { site, firm, settings, actions, stakeholders, pieces } = state
  const draft = readReportDraft(site.id)
  if (draft?.phase !== 'source' || !draft.source || isRecording(site.id) || isStopping(site.id)) return
  const { source, date, tutorial } = draft
  if (missingTreatment(settings, source.kind === 'audio') || !isCompleteDate(date)) return

  const identity = modelIdentity(settings.model)
  const language = documentLanguage(settings)
  const signatory = { name: coordinatorOf(state)?.name ?? '', title: coordinatorTitle(settings, language) }
  const earlier = draft.composition?.report.date === date ? draft.composition.postponed : []
  // What was done since the meeting is none that its report opens.
  const known = [...sortOpen(registerOf(state)), ...closedSince(actions, { date, earlier })]
  const openRegister = known.map(({ ref, description, owner }) => ({ ref, description, owner }))
  const people = peopleOf(peopleIn(state)).map(({ company, contact, tradeCode }) => ({ company, contact, tradeCode }))
  // The number that the user has given to a first report stands when it is drafted again.
  const given = state.reports.length === 0 && draft.composition?.report.number
  // The tutorial's folder holds minutes without a number. They would leave ours in doubt, and nobody is asked for it there.
  const number = tutorial ? 1 : given || (nextReportNumber() ?? 0)
  const write: Write = (patch) => updateReportDraft(site.id, patch, draft.id) !== null

  const anew = tutorial && { tutorial: { ...tutorial, prepared: false, reviewed: false, pdfOpened: false } }
  write({ phase: 'run', step: 0, detail: null, error: null, failure: null })
  if (anew) write({ ...anew, pdf: null, composition: null })
  let asked: Treatment = 'transcription'
  try {
    const heard = source.kind === 'audio' ? await transcribeFiles(site.id, source.paths, write) : []
    const transcript = source.kind === 'audio' ? transcriptOf(heard) : source.text
    const transcription = source.kind === 'audio' ? joined(heard) : { text: transcript }
    if (!write({ transcription, step: 1, detail: null })) return

    asked = 'report'
    const read = transcript.slice(0, LONGEST_TRANSCRIPT)
    const meeting = { transcript: read, language, today: date, openRegister, stakeholders: people }
    const extraction = await bridge().extractReport(site.id, meeting)
    write({ step: 2 })

    const operationIds = [...heard, extraction].flatMap(({ operationId }) => operationId || [])
    const sources = [sourceLine(source, transcription)]
    const input = {
      retired: retiredOf(state),
      earlier,
      site,
      firm,
      pieces,
      extraction,
      actions,
      stakeholders,
      number,
      date,
      sources,
      signatory,
      operationIds,
    }
    const readUpTo = read.length < transcript.length ? lastWords(read) : null
    write({ composition: composeReport(input), readUpTo, phase: 'sheet' })
    if (goesToSeat(settings, asked)) noteModelCall(true, undefined, identity)
  } catch (error) {
    const failure = failureText(error)
    const lost = codeIn(failure) === 'chemin_non_autorise' && { source: null }
    const isWanted = write({ phase: 'source', detail: null, error: reason(error), failure, ...lost })
    if (!isWanted || !isModelError(failure) || !goesToSeat(settings, asked)) return
    noteModelCall(false, modelReason(error), identity)
  }
}

/** Ten minutes of silence happen; only a meeting without a word is a failure. */
async function transcribeFiles(siteId: string, paths: string[], write: Write): Promise<TranscriptionResult[]> {
  const heard: TranscriptionResult[] = []
  for (const [index, path] of paths.entries()) {
    const detail = paths.length > 1 ? t('report.run.partOf', { i: index + 1, n: paths.length }) : null
    // After an interruption no further part leaves.
    if (!write({ detail })) refuse('interrupted')
    heard.push(await bridge().transcribe(siteId, path))
  }
  if (!transcriptOf(heard)) refuse('model_empty_response')
  return heard
}

function joined(files: Transcription[]): Transcription {
  return {
    ...assembleTranscriptions(files.map((transcription) => ({ transcription }))),
    parts: files.flatMap(({ parts, duration = 0 }) => parts ?? { seconds: duration }),
  }
}

function sourceLine(source: DraftSource, { text, duration = 0 }: Transcription): ReportSource {
  if (source.kind === 'text') {
    const count = text.split('\n').filter((line) => line.trim()).length
    return { kind: 'note', label: t('report.source.pastedTranscript'), meta: t('report.source.line', { count }) }
  }
  const minutes = t('report.source.minutes', { n: Math.max(1, Math.round(duration / 60)) })
  const meta = Math.round(duration) > 0 ? minutes : source.label
  return { kind: 'audio', label: t('report.source.recordedMeeting'), meta }
}

/** Abandons the run under way. Of the recording nothing more leaves; any other request runs to its end, unheard. */
export function interrupt(siteId: string): void {
  void bridge().stopTranscribing(siteId)
  const error = t('report.run.interrupted')
  updateReportDraft(siteId, { id: newDraftId(), phase: 'source', step: 0, detail: null, error, failure: null })
}
