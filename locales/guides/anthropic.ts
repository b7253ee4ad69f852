import { texts } from '../pair.ts'

// The guide to Anthropic. Each text in French, then in English.
export const anthropic = texts({
  'entry.anthropic.summary': [
    'Feuilles seulement : pas de transcription des enregistrements dans Quillbeam.',
    'Worksheets only: no transcription of recordings in Quillbeam.',
  ],
})
