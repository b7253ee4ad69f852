/** What the model is given of a transcript, in characters. */
export const LONGEST_TRANSCRIPT = 120_000

/** They show the user how far the model has read. */
export function lastWords(text: string): string {
  return text.slice(-120).trim().split(/\s+/).slice(-12).join(' ')
}
