import type { ReportDraft } from '../../core/siteState.ts'
import { bridge } from '../store/bridge.ts'
import { t } from '../store/interfaceLanguage.ts'
import { updateReportDraft } from '../store/reports/reportDrafts.ts'
import { persistNow } from '../store/autosave.ts'
import { toast } from '../store/showNotices.ts'
import type { Sound } from './unsavedSound.ts'
import { recordingName } from './recordingFileName.ts'

const RETRY_MS = 1500
/** A disk that refuses is asked ever less often, for each attempt hands over the whole part. */
const PAUSES_MS = [0, 5000, 15_000, 60_000]
/** A shorter gap is a stumble, and no word that anybody misses. */
const LEAST_GAP_SECONDS = 3

interface Part {
  number: number
  sound: Sound
  path?: string
  /** How many bytes of it are on the disk. */
  written: number
  /** How often it could not be written since it last was. */
  failures: number
}

/** The parts of one recording on their way into the site's folder, and what its draft knows of them. */
export class RecordedParts {
  readonly siteId: string
  readonly baseName: string
  draftId: string
  /** Why the last attempt to write a part failed. */
  failure: unknown
  private readonly dir: string
  private readonly start = Date.now()
  /** A meeting that is recorded on after a pause or a crash is still one meeting. */
  private readonly earlier: { paths: string[]; seconds: number }
  private readonly parts: Part[] = []
  private turn: Promise<void> = Promise.resolve()
  private noted = ''
  private toldMissing = 0
  private nextAttempt = 0

  constructor(siteId: string, dir: string, meetingDate: string, draft: ReportDraft) {
    this.siteId = siteId
    this.dir = dir
    this.draftId = draft.id
    this.baseName = recordingName(meetingDate, this.start)
    this.earlier = draft.recorded ?? { paths: [], seconds: 0 }
  }

  /** Only what is written counts. */
  get filed(): { paths: string[]; seconds: number } {
    const written = this.parts.filter(({ path }) => path)
    return {
      paths: [...this.earlier.paths, ...written.map(({ path }) => path!)],
      seconds: Math.round(written.reduce((sum, { sound }) => sum + sound.seconds, this.earlier.seconds)),
    }
  }

  get unfiled(): number {
    return this.parts.filter(isBehind).length
  }

  /** For how many seconds nothing was heard while it recorded. */
  get missing(): number {
    const gaps = this.parts.map(({ sound }) => sound.missing).filter((seconds) => seconds >= LEAST_GAP_SECONDS)
    return Math.round(gaps.reduce((sum, seconds) => sum + seconds, 0))
  }

  /** The draft that is recorded for from now on. */
  begin(draftId: string): void {
    this.draftId = draftId
    this.noted = ''
    this.note()
  }

  /** Writes what has come of a part. What cannot be written is tried again with what comes after it. */
  async add(sound: Sound): Promise<void> {
    if (!this.parts.some((part) => part.sound === sound)) {
      this.parts.push({ number: this.parts.length + 1, sound, written: 0, failures: 0 })
    }
    if (!sound.isWhole && Date.now() < this.nextAttempt) return
    await this.file()
    if (sound.isWhole && this.unfiled > 0) {
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS))
      await this.file()
    }
  }

  /** Tries every part that is not written yet. */
  file(): Promise<void> {
    return (this.turn = this.turn.then(async () => {
      for (const part of this.parts) {
        await part.sound.measure()
        if (isBehind(part)) await this.write(part)
      }
    }))
  }

  /** Says what the meeting loses while it is recorded: afterwards nobody can say it again. */
  warn(): void {
    const failing = this.parts.find(({ failures }) => failures === 2)
    if (failing) {
      failing.failures++
      toast(t('report.toast.partNotFiled'), t('report.toast.partNotFiledDetail', { n: failing.number }))
    }
    const { missing } = this
    if (missing < this.toldMissing + LEAST_GAP_SECONDS) return
    this.toldMissing = missing
    const error = soundMissing(missing)
    updateReportDraft(this.siteId, { error }, this.draftId)
    toast(t('report.toast.recordingIncomplete'), error)
  }

  /** Tells the draft, and has that stored: after a crash the parts are found from there. */
  private note(): void {
    const { baseName, start, filed } = this
    const parts = this.earlier.paths.length + this.parts.filter((part) => part.sound.isWhole && !isBehind(part)).length
    // A save each minute is cheap, one for each few seconds of sound would not be.
    const news = [parts, filed.paths, Math.floor(filed.seconds / 60)].join()
    if (news === this.noted) return
    this.noted = news
    const until = filed.paths.length > 0 ? Date.now() : undefined
    updateReportDraft(this.siteId, { recording: { baseName, start, parts, until, ...filed } }, this.draftId)
    persistNow().catch(() => {})
  }

  private async write(part: Part): Promise<void> {
    const { sound, path, written } = part
    const name =
      path?.replace(/^.*[\\/]/, '') ?? `${this.baseName} — partie ${String(part.number).padStart(2, '0')}.webm`
    const bytes = await sound.after(written)
    try {
      part.path = await bridge().saveAudio(this.siteId, this.dir, name, bytes, written)
      part.written += bytes.length
      part.failures = 0
      if (sound.isWhole && !isBehind(part)) sound.forget()
      this.note()
    } catch (error) {
      // Nobody knows what has become of its file: the next attempt hands over the whole part.
      part.written = 0
      part.failures++
      this.failure = error
      this.nextAttempt = Date.now() + (PAUSES_MS[part.failures] ?? PAUSES_MS.at(-1)!)
    }
  }
}

function isBehind({ sound, written }: Part): boolean {
  return written < sound.size
}

export function soundMissing(seconds: number): string {
  const time = seconds < 60 ? `${seconds} s` : `${Math.floor(seconds / 60)} min ${seconds % 60} s`
  return t('report.source.soundMissing', { time })
}
