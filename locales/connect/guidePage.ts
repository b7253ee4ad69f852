import { texts } from '../pair.ts'

// What the screen shows around a provider's guide; the guides themselves are in ../guides. Each text in French, then in
// English.
export const guidePage = texts({
  'guide.eyebrow': ['Guide {{brand}}', '{{brand}} guide'],
  'guide.verifiedOn': ['Repères du {{date}}', 'References from {{date}}'],
  'guide.progress': ['{{done}} / {{total}} étapes déclarées', '{{done}} / {{total}} steps declared'],
  'guide.prepare': ['Avant d’ouvrir le navigateur', 'Before opening the browser'],
  'guide.back': ['Revenir au choix du fournisseur', 'Back to the choice of provider'],
  'guide.skipToKey': ['J’ai déjà une clé — aller à l’étape {{number}}', 'I already have a key — go to step {{number}}'],
  'guide.console': ['Dans la console : {{label}}', 'In the console: {{label}}'],
  'guide.expected': ['Ce que vous devez voir', 'What you should see'],
  'guide.open': ['Ouvrir {{brand}}', 'Open {{brand}}'],
  'guide.returnHint': [
    'Revenez ensuite dans Quillbeam ; cette étape restera ouverte.',
    'Then come back to Quillbeam; this step will still be open.',
  ],
  'guide.fallback': ['Si le lien n’ouvre pas la bonne page', 'If the link does not open the right page'],
  'guide.skipToAddress': [
    'Ollama est déjà installé — aller à l’étape {{number}}',
    'Ollama is already installed — go to step {{number}}',
  ],
  'guide.done': ['C’est fait', 'Done'],
  'guide.undo': ['Revenir sur cette étape', 'Go back on this step'],
  'guide.declared': ['Déclaré — Quillbeam ne peut pas le vérifier.', 'Declared — Quillbeam cannot verify it.'],
  'guide.mismatch': ['L’écran a changé', 'The screen has changed'],
  'guide.mismatchNote': [
    'Le guide à jour est publié sur {{site}}. Le texte de cette étape reste la référence.',
    'The up-to-date guide is published on {{site}}. The text of this step remains the reference.',
  ],
})
