import { texts } from './pair.ts'

// Each text in French, then in English.
export const firstSteps = texts({
  title: ['Pour commencer', 'Getting started'],

  'model.title': ['Le modèle d’IA', 'The AI model'],
  'model.detail': [
    'Un modèle d’IA rédige les feuilles de travail, propose des engagements extraits des pièces et prépare les comptes-rendus à partir des transcriptions. Sans modèle, vous pouvez consulter le dossier et tenir le registre à la main.',
    'An AI model writes the worksheets, proposes commitments extracted from the pieces and prepares the reports from transcripts. Without a model you can read the dossier and keep the register by hand.',
  ],
  'model.action': ['Connecter un modèle', 'Connect a model'],
  'model.stateConfigured': ['Configuré — {{name}} · pas encore appelé', 'Configured — {{name}} · not called yet'],
  'model.stateToVerify': ['Configuré — {{name}} · accès à vérifier', 'Configured — {{name}} · access to verify'],
  'model.stateVerified': ['Vérifié — {{name}}', 'Verified — {{name}}'],
  'model.stateWithout': [
    'Sans modèle, par choix. Quillbeam rédige la première version des feuilles ; le compte-rendu d’une réunion réelle demande un modèle.',
    'Without a model, by choice. Quillbeam writes the first version of the sheets; the report of a real meeting needs a model.',
  ],
  'model.required': [
    'Nécessaire pour générer le compte-rendu d’une réunion réelle.',
    'Required to generate the report of a real meeting.',
  ],

  'dossier.title': ['Le dossier du chantier', 'The site folder'],
  'dossier.done_one': ['{{count}} chantier ouvert depuis un dossier', '{{count}} site opened from a folder'],
  'dossier.done_other': ['{{count}} chantiers ouverts depuis un dossier', '{{count}} sites opened from a folder'],
  'dossier.detail': [
    'Ouvrez le dossier d’un chantier réel : chaque pièce est lue, le classeur du registre importé.',
    'Open a real site’s folder: every document is read, the register workbook imported.',
  ],
  'dossier.action': ['Ouvrir un dossier', 'Open a folder'],

  'identity.title': ['Le cabinet et votre nom', 'The firm and your name'],
  'identity.detail': [
    'Ils signent les feuilles, les relances et le pied de chaque compte-rendu diffusé.',
    'They sign the worksheets, the reminders and the footer of every issued report.',
  ],
  'identity.action': ['Renseigner les coordonnées du cabinet', 'Fill in the firm details'],
})
