import { texts } from './pair.ts'

// The words of the trade, wherever a record is shown. Each text in French, then in English.
export const labels = texts({
  coordinatorTitle: ['OPC', 'Coordinator'],
})
