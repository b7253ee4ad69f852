import { formatTime } from '../../core/dates.ts'
import type { ReportDraft } from '../../core/siteState.ts'
import { bridge } from '../store/bridge.ts'
import { localToday } from '../store/days.ts'
import { t } from '../store/language.ts'
import { updateReportDraft } from '../store/reports/drafts.ts'
import { persistNow } from '../store/saving.ts'
import { toast } from '../store/toasts.ts'

const RETRY_MS = 1500
const NAMED = 'reunion-'

interface Part {
  number: number
  seconds: number
  /** Held until it is written. */
  audio: Blob | null
  path?: string
}

/** Whether a source is a meeting that was recorded here: it bears the recording's name. */
export function isRecorded({ label }: { label: string }): boolean {
  return label.startsWith(NAMED)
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

  constructor(siteId: string, dir: string, meetingDate: string, draft: ReportDraft) {
    this.siteId = siteId
    this.dir = dir
    this.draftId = draft.id
    this.baseName = `${NAMED}${meetingDate || localToday()}-${formatTime(this.start).replace(':', 'h')}`
    this.earlier = draft.recorded ?? { paths: [], seconds: 0 }
  }

  /** Only what is written counts. */
  get filed(): { paths: string[]; seconds: number } {
    const written = this.parts.filter(({ path }) => path)
    return {
      paths: [...this.earlier.paths, ...written.map(({ path }) => path!)],
      seconds: Math.round(written.reduce((sum, { seconds }) => sum + seconds, this.earlier.seconds)),
    }
  }

  get unfiled(): number {
    return this.parts.filter(({ audio }) => audio).length
  }

  /** Files a part that has ended, and with it those that could not be written before. */
  async add(audio: Blob, durationMs: number, stillRecording: () => boolean): Promise<void> {
    const part: Part = { number: this.parts.length + 1, seconds: durationMs / 1000, audio }
    this.parts.push(part)
    await this.file()
    if (part.path) return
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS))
    await this.file()
    if (part.path || !stillRecording()) return
    toast(t('report.toast.partNotFiled'), t('report.toast.partNotFiledDetail', { n: part.number }))
  }

  /** Tries every part that is not written yet. */
  file(): Promise<void> {
    return (this.turn = this.turn.then(async () => {
      for (const part of this.parts) if (part.audio) await this.write(part, part.audio)
    }))
  }

  /** Tells the draft, and has that stored: after a crash the parts are found from there. */
  note(): void {
    const { baseName, start, filed } = this
    updateReportDraft(
      this.siteId,
      { recording: { baseName, start, parts: filed.paths.length, ...filed } },
      this.draftId,
    )
    persistNow().catch(() => {})
  }

  private async write(part: Part, audio: Blob): Promise<void> {
    const name = `${this.baseName} — partie ${String(part.number).padStart(2, '0')}.webm`
    try {
      part.path = await bridge().saveAudio(this.siteId, this.dir, name, new Uint8Array(await audio.arrayBuffer()))
      part.audio = null
      this.note()
    } catch (error) {
      this.failure = error
    }
  }
}
