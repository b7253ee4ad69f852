/*
 * Sends the page images of one file to a model and turns its answer into a reading, or into null
 * when there is no text to keep. The images are capped first, then put behind a line that names
 * the file, and the parsed answer is checked and tidied before anyone gets it. A failing call
 * isn't caught here: it rejects to the caller, whereas null means that nothing was read.
 */
import { z } from 'zod'
import { isValidIsoDate } from '../../core/dates.ts'
import type { PageImage, PieceReading } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/siteRecords.ts'
import { wordingFor } from '../../core/wording/wording.ts'
import { SCAN_MS } from '../../core/models/modelTimeLimits.ts'
import type { ModelMessage, Transport } from '../models/askProvider.ts'
import { NULLABLE_STRING, parseAnswer, request, strict, STRING, type Usage } from './answerSchema.ts'
import { MAX_SCAN_IMAGES } from '../../core/fileSizeLimits.ts'

// A model that sees transcribes the pages of a scan, or says what a photo shows.

type PageReading = Pick<PieceReading, 'readable' | 'text' | 'nature' | 'date'>

const READING_RESPONSE_SCHEMA = strict({
  readable: { type: 'boolean' },
  text: STRING,
  nature: STRING,
  date: NULLABLE_STRING,
})

/**
 * More lenient than the schema sent with the request: the date may be missing as well as null.
 */
const Answer = z.object({ readable: z.boolean(), text: z.string(), nature: z.string(), date: z.string().nullish() })

export async function readPages(
  name: string,
  images: readonly PageImage[],
  transport: Pick<Transport, 'complete'>,
  language: Language,
  usage: Usage,
): Promise<PageReading | null> {
  if (images.length === 0) return null
  // Cut before the message is built, so that the page count in its first line is that of the
  // images sent, not of the whole file.
  const messages = buildReadingMessages({ name, images: images.slice(0, MAX_SCAN_IMAGES), language })
  const answer = await transport.complete(messages, {
    name: 'Lecture',
    schema: READING_RESPONSE_SCHEMA,
    timeoutMs: SCAN_MS,
    maxTokens: 10_000,
    ...usage,
  })
  return repairReading(parseAnswer(answer, 'model_empty_response'), language)
}

function buildReadingSystemPrompt(language: Language): string {
  return `You transcribe pages from a construction chantier’s dossier for the OPC coordinator: handwritten site notes, delivery slips (bordereaux), PV, printed emails, plan title blocks, photos with captions or signage.
Transcribe EVERYTHING legible, in reading order, keeping line breaks; render tables as one line per row with cells separated by « · ». Keep numbers, references (A-124, KPR-017, ind. C), dates and names exactly as written. Do not summarise, do not correct, do not translate. Mark an illegible word as [illisible].
${wordingFor(language).reading.sceneInstruction}
Return { readable, text, nature, date }.`
}

function buildReadingMessages(input: {
  name: string
  images: readonly PageImage[]
  language: Language
}): ModelMessage[] {
  const { name, images, language } = input
  const line = { type: 'text' as const, text: wordingFor(language).reading.fileLine(name, images.length) }
  const pages = images.map(({ mime, base64 }) => ({ type: 'image' as const, mime, base64 }))
  // The file line comes first and the images keep their order, on which the transcription's
  // reading order depends.
  return request(buildReadingSystemPrompt(language), [line, ...pages])
}

/**
 * Blank text gives null even if the model called the page readable; text from a page called
 * unreadable is kept with that flag. Line ends become \n, a blank nature gets the language's
 * wording for unknown, and a date that doesn't pass is left out instead of being set to null.
 */
function repairReading(raw: unknown, language: Language = 'fr'): PageReading | null {
  const answer = Answer.safeParse(raw).data
  const text = answer?.text.replace(/\r\n?/g, '\n').trim()
  if (!answer || !text) return null
  const date = isValidIsoDate(answer.date)
  const nature = answer.nature.trim() || wordingFor(language).reading.unknownNature
  return { readable: answer.readable, text, nature, ...(date && { date }) }
}
