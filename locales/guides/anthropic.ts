import { texts } from '../pair.ts'

// The guide to Anthropic. Each text in French, then in English.
export const anthropic = texts({
  'entry.anthropic.summary': [
    'Feuilles seulement : pas de transcription des enregistrements dans Quillbeam.',
    'Worksheets only: no transcription of recordings in Quillbeam.',
  ],

  'anthropic.prepare.lead': [
    'Anthropic relit les feuilles, mais ne transcrit pas les enregistrements dans Quillbeam : pour tirer un compte-rendu d’une réunion enregistrée, il vous faudra un second fournisseur.',
    'Anthropic reviews the worksheets, but does not transcribe recordings in Quillbeam: to draw a report from a recorded meeting, you will need a second provider.',
  ],
  'anthropic.account.title': ['Ouvrir le compte et activer la facturation', 'Open the account and enable billing'],
  'anthropic.account.instruction': [
    'Créez le compte avec l’adresse email du cabinet, achetez du crédit, puis fixez le plafond de dépense.',
    'Create the account with the firm’s email address, buy credit, then set the spending limit.',
  ],
  'anthropic.account.expected': [
    'La console affiche un crédit disponible et un plafond mensuel.',
    'The console shows available credit and a monthly limit.',
  ],
  'anthropic.account.confirmation': [
    'Le compte est ouvert et la facturation activée',
    'The account is open and billing is enabled',
  ],
  'anthropic.account.fallback': [
    'Ouvrez « Settings », puis « Billing » et « Limits ».',
    'Open “Settings”, then “Billing” and “Limits”.',
  ],
  'anthropic.account.note.noTranscription': [
    'Pas de transcription des enregistrements avec ce fournisseur.',
    'No transcription of recordings with this provider.',
  ],
  'anthropic.key.title': ['Créer la clé d’accès', 'Create the API key'],
  'anthropic.key.instruction': [
    'La clé est un long mot de passe, avec lequel Quillbeam se présente chez Anthropic. Créez-en une nommée « Quillbeam » et copiez-la aussitôt.',
    'The key is a long password with which Quillbeam identifies itself to Anthropic. Create one named “Quillbeam” and copy it at once.',
  ],
  'anthropic.key.expected': ['La clé s’affiche une seule fois, en entier.', 'The key is shown only once, in full.'],
  'anthropic.key.confirmation': ['La clé est créée et copiée', 'The key is created and copied'],
  'anthropic.key.fallback': ['Ouvrez « Settings », puis « API keys ».', 'Open “Settings”, then “API keys”.'],
  'anthropic.test.title': ['Coller la clé et essayer', 'Paste the key and run the test'],
  'anthropic.test.instruction': [
    'Collez la clé dans Quillbeam, puis lancez l’essai sur le chantier de démonstration.',
    'Paste the key into Quillbeam, then run the test on the demonstration site.',
  ],
  'anthropic.test.expected': [
    'L’écran « Vérifier, puis activer ». Si la clé en remplace une en service, la ligne « Accès vérifié · Anthropic » le confirme.',
    'The screen “Check, then activate”. If the key replaces one in service, the line “Access verified · Anthropic” confirms it.',
  ],
  'anthropic.test.confirmation': ['La clé est enregistrée sur ce poste', 'The key is stored on this machine'],
})
