import { texts } from './text.ts'

// Each text in French, then in English.
export const inbox = texts({
  unknownSender: ['Expéditeur inconnu', 'Unknown sender'],
  integrate: ['Intégrer au registre', 'Add to the register'],
  integrated: ['Intégré au registre', 'Added to the register'],
  review: ['Examiner les propositions', 'Review the proposals'],
})
