import { texts } from './pair.ts'

// Each text in French, then in English.
export const tutorial = texts({
  help: ['Prise en main', 'Getting started'],
  own: ['Ouvrir mon chantier', 'Open my project'],
  pdfHint: [
    'Le PDF est un document d’exemple, marqué comme brouillon. Aucun email n’est envoyé.',
    'The PDF is an example document marked as a draft. No email is sent.',
  ],
  reviewSource: [
    'Vérifiez la transcription, puis lancez la génération.',
    'Check the transcript, then generate the report.',
  ],
  generateHint: [
    'La transcription fictive sera traitée par le modèle configuré. Les tarifs de votre fournisseur s’appliquent.',
    'The fictional transcript will be processed by your configured model. Your provider’s rates apply.',
  ],
  reviewTitle: ['Relisez, corrigez, puis exportez votre exemple.', 'Review, correct, then export your example.'],
  export: ['Exporter le PDF d’exemple', 'Export the example PDF'],
  exporting: ['Export en cours…', 'Exporting…'],
  documentPrepared: [
    'EXEMPLE FICTIF — Brouillon fourni pour cet exercice. Aucune génération IA effectuée pour ce brouillon. Non diffusé.',
    'FICTIONAL EXAMPLE — Draft supplied for this exercise. No AI generation performed for this draft. Not issued.',
  ],
  documentGenerated: [
    'EXEMPLE FICTIF — Brouillon généré avec un modèle pour cet exercice. Non diffusé.',
    'FICTIONAL EXAMPLE — Draft generated with a model for this exercise. Not issued.',
  ],
  integrityPending: [
    'Empreinte SHA-256 calculée lors de l’export du PDF d’exemple.',
    'SHA-256 fingerprint calculated when the example PDF is exported.',
  ],
})
