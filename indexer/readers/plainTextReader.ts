/*
 * Decodes and cleans plain text, then counts pages on the cleaned result.
 */
import { clean, decodeText, pagesOfText } from '../cleanText.ts'

export function readText(bytes: Uint8Array): { text: string; pages: number } {
  const text = clean(decodeText(bytes))
  return { text, pages: pagesOfText(text) }
}
