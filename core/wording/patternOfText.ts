// What the system wrote into a dossier or a mail is known again by its text. Each pattern is built from that text, so that
// it follows when the text is reworded; the old words join the former ones beside it, as they stand in dossiers and mails.

/** A pattern for whatever was written from a text: its own words, and anything or the given in its {{places}}. */
export function patternOf(text: string, places: Record<string, string> = {}): string {
  return text
    .split(/\{\{(\w+)\}\}/)
    .map((part, at) => (at % 2 === 1 ? (places[part] ?? '.+?') : part.replace(/[^\p{L}\p{N}\s]/gu, String.raw`\$&`)))
    .join('')
}
