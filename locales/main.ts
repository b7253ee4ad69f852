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

  'dialog.siteFolderTitle': ['Dossier du chantier', 'Site folder'],
  'dialog.siteFolderMessage': [
    'Choisissez le dossier où vivent les pièces du chantier (CR, plans, plannings, emails…).',
    'Choose the folder where the site’s documents live (reports, drawings, schedules, emails…).',
  ],
  'dialog.audioTitle': ['Enregistrement de la réunion', 'Meeting recording'],
  'dialog.audioFilter': ['Audio', 'Audio'],
  'dialog.localFolderTitle': ['Dossier local du chantier', 'Local site folder'],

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

  'hung.title': ['Quillbeam ne répond plus', 'Quillbeam does not respond'],
  'hung.detail': [
    'Vous pouvez attendre encore, ou recharger la fenêtre. Il ne manquera que ce qui a été écrit juste avant qu’elle se fige.',
    'You can wait a little longer, or reload the window. Only what was written just before it froze will be missing.',
  ],
  'hung.wait': ['Attendre', 'Wait'],
  'hung.reload': ['Recharger', 'Reload'],

  'gone.title': ['La fenêtre de Quillbeam s’est arrêtée', 'Quillbeam’s window has stopped'],
  'gone.detail': [
    'Vous pouvez la recharger. Il ne manquera que ce qui a été écrit dans les dernières secondes.',
    'You can reload it. Only what was written in the last few seconds will be missing.',
  ],
  'gone.browserDetail': [
    'Le navigateur qui l’affiche n’a pas pu démarrer, ou a été arrêté. Ce qui était enregistré est intact : relancez Quillbeam.\n\nCe qu’il a dit : {{reason}}',
    'The browser that shows it could not start, or was ended. What was saved is intact: start Quillbeam again.\n\nWhat it said: {{reason}}',
  ],

  'reload.title': ['Rechargement reporté', 'Reload postponed'],
  'reload.detail': [
    'Terminez l’enregistrement ou le travail en cours, puis réessayez. Si la sauvegarde échoue, consultez le journal.',
    'Finish the recording or current work, then try again. If saving fails, check the log.',
  ],
  'shutdown.title': ['Fermeture reportée', 'Closing postponed'],
  'shutdown.detail': [
    'Terminez l’enregistrement ou le travail en cours, puis réessayez. Si la sauvegarde échoue, gardez Quillbeam ouvert et consultez le journal avant de quitter.',
    'Finish the recording or current work, then try again. If saving fails, keep Quillbeam open and check the log before quitting.',
  ],
  'shutdown.back': ['Revenir à Quillbeam', 'Return to Quillbeam'],
})
