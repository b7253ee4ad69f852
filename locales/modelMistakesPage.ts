import { texts } from './pair.ts'

// What stands around the note on what a model gets wrong, as `literacy.…`, and the ways to it. The note itself is in
// guides/modelMistakes.ts. Each text in French, then in English.
export const modelMistakesPage = texts({
  label: ['Maîtrise de l’IA', 'AI literacy'],
  title: ['Ce que le modèle rate', 'What the model gets wrong'],
  revised: [
    'Note révisée le {{date}} · mesures du {{from}} au {{through}}',
    'Note revised {{date}} · measurements from {{from}} to {{through}}',
  ],
  web: ['La même note, sur {{site}}', 'The same note, on {{site}}'],
  'door.lead': [
    'Le modèle se trompe. Ce qu’il rate, mesuré et daté, tient sur une page.',
    'The model gets things wrong. What it misses, measured and dated, fits on one page.',
  ],
  'door.action': ['Lire la note', 'Read the note'],
})
