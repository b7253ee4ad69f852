import { texts } from './text.ts'

// Each text in French, then in English.
export const inbox = texts({
  unknownSender: ['Expéditeur inconnu', 'Unknown sender'],
})
