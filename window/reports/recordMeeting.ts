import { failureOf, refuse } from '../../core/failureCodes.ts'
import { bridge } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import {
  interruptedSourceLabel,
  onReportDraftCleared,
  readReportDraft,
  updateReportDraft,
} from '../store/reports/reportDrafts.ts'
import { watchRecordings } from '../store/reports/keepFromQuitting.ts'
import { toast } from '../store/showNotices.ts'
import { PART_DURATION_MS, PartRecorder } from './recordingParts.ts'
import { printReason } from './explainReportFailure.ts'
import { RecordedParts, soundMissing } from './saveRecording.ts'
import { redraw } from './reportUnderWay.ts'
import { keepAwake } from './keepAwake.ts'

// A recording belongs to a site's draft, not to the screen: it goes on while another site is open.

/** Why a recording ended that nobody stopped. */
type Cut = 'micLost' | 'sessionEnded'

interface StoppedRecording {
  /** Those that are written. */
  parts: number
  paths: string[]
  baseName: string
  seconds: number
}

const liveRecordings = new Map<string, { recorder: PartRecorder; stream: MediaStream; parts: RecordedParts }>()
const pendingStarts = new Set<string>()
const pendingStops = new Map<string, Promise<StoppedRecording>>()
/** Recordings that are over, with parts that could not be written. A quit would lose them. */
const unwritten = new Map<string, RecordedParts>()

watchRecordings(isAnyRecording, endRecordings)
onReportDraftCleared((siteId) => {
  unwritten.delete(siteId)
  void stopRecording(siteId)
})

export function isRecording(siteId: string): boolean {
  return liveRecordings.has(siteId)
}

export function isStopping(siteId: string): boolean {
  return pendingStops.has(siteId)
}

export function isAnyRecording(): boolean {
  return liveRecordings.size + pendingStarts.size + pendingStops.size + unwritten.size > 0
}

export function unfiledParts(siteId: string): number {
  return unwritten.get(siteId)?.unfiled ?? 0
}

export async function startRecording(siteId: string, dir: string, meetingDate: string): Promise<void> {
  const asked = readReportDraft(siteId)
  if (!asked || isRecording(siteId) || pendingStarts.has(siteId) || isStopping(siteId)) return
  pendingStarts.add(siteId)
  let stream: MediaStream | undefined
  try {
    await bridge().recordingSite(siteId, true)
    stream = await openMicrophone()
    const draft = readReportDraft(siteId)
    if (draft?.id !== asked.id || draft.phase !== 'source') return await release(siteId, stream)
    // Parts that still wait for their folder go on waiting with the new ones.
    record(stream, unwritten.get(siteId) ?? new RecordedParts(siteId, dir, meetingDate, draft), draft.id)
  } catch (error) {
    await release(siteId, stream)
    throw error
  } finally {
    pendingStarts.delete(siteId)
    redraw()
  }
}

async function openMicrophone(): Promise<MediaStream> {
  if (!(await bridge().requestMicrophone())) refuse('micro_refuse')
  return navigator.mediaDevices.getUserMedia({ audio: true }).catch((error: Error) => {
    throw error.name === 'NotAllowedError' ? failureOf('micro_refuse') : error
  })
}

function record(stream: MediaStream, parts: RecordedParts, draftId: string): void {
  const { siteId } = parts
  // Without its microphone a recorder goes on saying that it records.
  const onBroken = (): void => void stopRecording(siteId, 'micLost')
  const recorder = new PartRecorder({
    create: () => new MediaRecorder(stream, { mimeType: 'audio/webm', audioBitsPerSecond: 48_000 }),
    partDurationMs: PART_DURATION_MS,
    async onSound(sound) {
      await parts.add(sound)
      if (isRecording(siteId)) parts.warn()
    },
    onBroken,
  })
  recorder.start()
  for (const track of stream.getTracks()) track.addEventListener('ended', onBroken)
  unwritten.delete(siteId)
  liveRecordings.set(siteId, { recorder, stream, parts })
  updateReportDraft(siteId, { error: null, failure: null }, draftId)
  parts.begin(draftId)
  keepAwake(true)
}

/** Ends a site's recording, makes what is filed its draft's source, and says so. Null when it was not recording. */
export async function stopRecording(siteId: string, cut?: Cut): Promise<StoppedRecording | null> {
  const live = liveRecordings.get(siteId)
  if (!live) return pendingStops.get(siteId) ?? null
  liveRecordings.delete(siteId)
  if (liveRecordings.size === 0) keepAwake(false)
  return settle(live.parts, cut, () => live.recorder.stop().finally(() => release(siteId, live.stream)))
}

/** The machine is about to go: what was heard is filed as far as it came. */
async function endRecordings(): Promise<void> {
  const ends = [...liveRecordings.keys()].map((siteId) => stopRecording(siteId, 'sessionEnded'))
  await Promise.allSettled([...ends, ...pendingStops.values()])
}

/** Another attempt at the parts that the stop could not write. */
export async function fileAgain(siteId: string): Promise<void> {
  const [parts, draft] = [unwritten.get(siteId), readReportDraft(siteId)]
  if (!parts || !draft || isStopping(siteId)) return
  parts.draftId = draft.id
  await settle(parts)
}

function settle(parts: RecordedParts, cut?: Cut, first?: () => Promise<unknown>): Promise<StoppedRecording> {
  const stop = Promise.allSettled([first?.()])
    .then(() => parts.file())
    .then(() => conclude(parts, cut))
    .finally(() => {
      pendingStops.delete(parts.siteId)
      redraw()
    })
  pendingStops.set(parts.siteId, stop)
  redraw()
  return stop
}

function conclude(recording: RecordedParts, cut?: Cut): StoppedRecording {
  const { siteId, draftId, baseName: name, unfiled, missing } = recording
  const { paths, seconds } = recording.filed
  const parts = t('report.source.part', { count: paths.length })
  const label =
    cut || unfiled > 0 || missing > 0
      ? interruptedSourceLabel(name, paths.length)
      : t('report.source.recordingLabel', { name, parts, minutes: Math.floor(seconds / 60), seconds: seconds % 60 })
  const source = { source: { kind: 'audio' as const, paths, label }, recorded: { paths, label, seconds } }
  // A notice passes, and nobody watches the screen during a meeting.
  const losses = [cut && t(`report.toast.${cut}`), missing > 0 && soundMissing(missing)].filter((text) => text)
  const patch = { recording: null, error: losses.join('. ') || null, failure: null, ...(paths.length > 0 && source) }
  if (updateReportDraft(siteId, patch, draftId) && unfiled > 0) unwritten.set(siteId, recording)
  else unwritten.delete(siteId)

  const filed =
    paths.length > 0 ? t('report.toast.recordingFiledDetail', { name, parts }) : t('report.toast.nothingFiled')
  if (cut) toast(t(`report.toast.${cut}`), filed)
  else if (unfiled > 0) toast(t('report.toast.recordingIncomplete'), `${filed} (${printReason(recording.failure)})`)
  else if (paths.length === 0) toast(t('report.toast.recordingIncomplete'), filed)
  else if (missing > 0) toast(t('report.toast.recordingIncomplete'), soundMissing(missing))
  else toast(t('report.toast.recordingFiled'), filed, 'ok')
  return { parts: paths.length, paths, baseName: name, seconds }
}

async function release(siteId: string, stream: MediaStream | undefined): Promise<void> {
  for (const track of stream?.getTracks() ?? []) track.stop()
  await bridge()
    .recordingSite(siteId, false)
    .catch(() => {})
}
