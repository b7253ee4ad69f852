import { texts } from './pair.ts'

// Each text in French, then in English.
export const tutorial = texts({
  help: ['Prise en main', 'Getting started'],
  own: ['Ouvrir mon chantier', 'Open my project'],
})
