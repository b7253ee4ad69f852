import { texts } from './pair.ts'

// Each text in French, then in English.
export const connect = texts({
  title: ['Connecter un modèle', 'Connect a model'],
  back: ['Retour', 'Back'],
})
