import { texts } from './text.ts'

// Each text in French, then in English.
export const literacy = texts({
  title: ['Ce que le modèle rate', 'What the model gets wrong'],
})
