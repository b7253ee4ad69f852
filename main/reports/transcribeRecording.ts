import { readFile, stat } from 'node:fs/promises'
import { extname } from 'node:path'
import type { TranscriptionResult } from '../../bridge/bridgeRecords.ts'
import { refuse } from '../../core/failureCodes.ts'
import { MIME_AUDIO } from '../../core/acceptedFiles.ts'
import { MAX_AUDIO_SIZE } from '../../core/fileSizeLimits.ts'
import { TRANSCRIPTION_MS } from '../../core/models/modelTimeLimits.ts'
import type { Transcription } from '../../core/siteState.ts'
import { assembleTranscriptions, type TranscribedPart } from '../../core/reports/joinTranscripts.ts'
import { requireAccessible } from '../app/allowedPaths.ts'
import { documentLanguage } from '../app/storedSettings.ts'
import { withModel } from '../models/callModel.ts'
import { type AudioSystem, withAudioParts } from './splitLongRecording.ts'
import type { AudioPart } from './waveParts.ts'

type Hear = (mime: string, bytes: Buffer) => Promise<Transcription>

/** One audio file as text, in one operation however many calls it takes. Silence is the empty text. */
export async function transcribe(path: string, system?: AudioSystem): Promise<TranscriptionResult> {
  requireAccessible(path)
  return withModel('transcription', null, async ({ transport, usage, operationId }) => {
    const call = transport.transcribe?.bind(transport)
    if (!call) refuse('transcription_non_configuree')
    const options = { language: documentLanguage(), timeoutMs: TRANSCRIPTION_MS, ...usage }
    const hear: Hear = (mime, bytes) => call({ mime, bytes }, options).catch(asSilence)

    const { size } = await stat(path)
    const transcription =
      size > MAX_AUDIO_SIZE
        ? await withAudioParts(path, (parts) => hearInTurn(parts, hear), system)
        : await hear(MIME_AUDIO[extname(path).toLowerCase()] ?? 'audio/mpeg', await readFile(path))
    return { ...transcription, operationId }
  })
}

async function hearInTurn(parts: AsyncIterable<AudioPart>, hear: Hear): Promise<Transcription> {
  const heard: Required<TranscribedPart>[] = []
  for await (const { bytes, seconds } of parts) {
    heard.push({ transcription: await hear('audio/wav', bytes), durationSeconds: seconds })
  }
  return { ...assembleTranscriptions(heard), parts: heard.map(({ durationSeconds }) => ({ seconds: durationSeconds })) }
}

/** An answer that could not be read is no silence: taken for one, ten minutes would be missing without a word. */
function asSilence(error: Error): Transcription {
  if (error.message !== 'model_empty_response' || error instanceof SyntaxError) throw error
  return { text: '' }
}
