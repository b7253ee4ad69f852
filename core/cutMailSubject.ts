import { truncate } from './search/search.ts'

/** Exchange refuses a subject of more than 255 characters, and an answer puts its "RE: " before it. */
const LONGEST_SUBJECT = 250

/** A mail's subject as every mail server takes it. */
export function mailSubject(text: string): string {
  return truncate(text.trim(), LONGEST_SUBJECT)
}
