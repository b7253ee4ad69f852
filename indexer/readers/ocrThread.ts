// A thread that recognises the text of images in one language.

import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { workerData } from 'node:worker_threads'
import { gunzipSync } from 'node:zlib'
import { createOCREngine, supportsFastBuild, type OCREngine } from 'tesseract-wasm'
import sharp from '../imageLibrary.ts'
import { serve } from './serve.ts'

export type OcrTasks = typeof tasks

const tasks = {
  readImage: (base64: string) => read(base64),
  readTurned: (base64: string) => read(base64, 180),
}

/** An A0 plan as it is drawn here. A larger image is read at this size, which takes half a gigabyte. */
const MAX_PIXELS = 21_000_000

let engine: Promise<OCREngine> | undefined

async function read(base64: string, degrees = 0): Promise<{ text: string; confidence: number }> {
  const image = sharp(Buffer.from(base64, 'base64')).rotate(degrees)
  const { width, height } = await image.metadata()
  if (width * height > MAX_PIXELS) image.resize(Math.round(width * Math.sqrt(MAX_PIXELS / (width * height))))
  const { data, info } = await image.ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  engine ??= startEngine()
  try {
    const ocr = await engine
    const pixels = new Uint8ClampedArray(data.buffer, data.byteOffset, data.length)
    ocr.loadImage({ data: pixels, width: info.width, height: info.height })
    const text = ocr.getText().trim()
    const words = ocr.getTextBoxes('word').filter((word) => word.text.trim())
    ocr.clearImage()
    const confidence = words.reduce((sum, word) => sum + word.confidence, 0) / (words.length || 1)
    return { text, confidence: confidence * 100 }
  } catch (error) {
    // After a failure inside, the engine is in no state to read another image.
    engine = undefined
    throw error
  }
}

async function startEngine(): Promise<OCREngine> {
  // The engine tells there what it guesses of every page.
  console.warn = () => {}
  const build = supportsFastBuild() ? 'tesseract-core.wasm' : 'tesseract-core-fallback.wasm'
  const library = fileURLToPath(import.meta.resolve('tesseract-wasm'))
  const started = await createOCREngine({ wasmBinary: await readFile(library.replace(/lib\.js$/, build)) })
  // Damaged data would be taken without a word and read nothing; unpacking checks them.
  started.loadModel(gunzipSync(await readFile(workerData as string)))
  return started
}

serve(tasks)
