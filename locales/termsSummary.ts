import { texts } from './pair.ts'

// The sheet around the terms of use; their full text is in termsText.ts. Each text in French, then in English.
export const termsSummary = texts({
  label: ['Avant de commencer', 'Before you start'],
  title: ['Les conditions de la bêta', 'The beta’s terms'],
  intro: [
    'Quillbeam est diffusé en bêta publique, gratuite. Voici l’essentiel ; le texte complet est en dessous, et vous pouvez en enregistrer une copie avant d’accepter.',
    'Quillbeam is distributed as a free public beta. Here is what matters; the full text is below, and you can save a copy before accepting.',
  ],
  'points.free': [
    'Gratuit, sans engagement. Aucun moyen de paiement n’est demandé et aucun prélèvement n’est possible.',
    'Free, without commitment. No payment method is requested and no charge is possible.',
  ],
  'points.asIs': [
    'Fourni en l’état, sans garantie et sans support promis. Gardez votre méthode de travail actuelle en parallèle.',
    'Provided as is, without warranty and with no promised support. Keep your current working method running alongside.',
  ],
  'points.key': [
    'Le modèle d’IA est le vôtre : votre clé, votre contrat, votre facture. Vos pièces ne partent qu’à son fournisseur, si vous l’activez.',
    'The AI model is yours: your key, your contract, your invoice. Your documents only go to its provider, if you activate it.',
  ],
  'literacy.pointer': [
    'Le modèle se trompe. Ce qu’il rate, mesuré et daté, tient sur une page de l’application : Navigation › Ce que le modèle rate.',
    'The model gets things wrong. What it misses, measured and dated, is one page in the application: Navigation › What the model gets wrong.',
  ],
  save: ['Enregistrer une copie', 'Save a copy'],
  version: ['version {{version}}', 'version {{version}}'],
  decline: ['Refuser et quitter', 'Decline and quit'],
  accept: ['J’accepte ces conditions', 'I accept these terms'],
})
