import { texts } from './pair.ts'

// What the main part says by itself: its dialogs and menu, the pages after a sign-in, the register's workbook. Each text
// in French, then in English. The maker's mailbox comes in as {{address}}.
export const main = texts({
  'noMailProgram.title': ['Aucune messagerie ne s’est ouverte', 'No mail program opened'],
  'noMailProgram.detail': [
    'Vous pouvez écrire à cette adresse depuis votre navigateur : {{recipient}}',
    'You can write to this address from your browser: {{recipient}}',
  ],
  'noMailProgram.ok': ['Compris', 'Got it'],
  'dialog.audioTitle': ['Enregistrement de la réunion', 'Meeting recording'],
  'dialog.audioFilter': ['Audio', 'Audio'],

  'model.unexpectedAnswer': ['réponse inattendue', 'unexpected answer'],
  'model.notConfigured': ['Modèle non configuré', 'No model configured'],
  'reading.local': ['lecture locale (confiance {{confidence}} %)', 'local reading (confidence {{confidence}}%)'],

  'mail.pasteText': [
    '(À remplacer : collez ici le texte du message avec {{key}}. Il était trop long pour venir seul et attend dans le presse-papiers.)',
    '(To be replaced: paste the text of the message here with {{key}}. It was too long to come by itself and waits on the clipboard.)',
  ],
  'mail.pasteAll': [
    '(À remplacer : collez ici le texte du message avec {{key}}. Il attend dans le presse-papiers avec, en première ligne, les destinataires, à remettre à leur place.)',
    '(To be replaced: paste the text of the message here with {{key}}. It waits on the clipboard with the recipients as its first line, for you to put in their place.)',
  ],
})
