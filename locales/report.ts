import { texts } from './text.ts'

// Each text in French, then in English.
export const report = texts({
  recipient_one: ['{{count}} destinataire', '{{count}} recipient'],
  recipient_other: ['{{count}} destinataires', '{{count}} recipients'],
})
