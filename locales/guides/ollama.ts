import { texts } from '../pair.ts'

// The guide to Ollama. Each text in French, then in English.
export const ollama = texts({
  'entry.ollama.summary': [
    'Un modèle sur ce poste. Installation et performances à vérifier ; pas de transcription.',
    'A model on this machine. Installation and performance to be verified; no transcription.',
  ],
})
