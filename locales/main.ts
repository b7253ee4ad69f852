import { texts } from './pair.ts'

// What the main part says by itself: its dialogs and menu, the pages after a sign-in, the register's workbook. Each text
// in French, then in English. The maker's mailbox comes in as {{address}}.
export const main = texts({
  'recovery.title': ['Quillbeam n’a pas pu ouvrir sa base', 'Quillbeam could not open its base'],
  'recovery.quit': ['Quitter', 'Quit'],
  'recovery.reveal': ['Afficher le fichier', 'Reveal the file'],
  'recovery.fresh': ['Réparer la base', 'Repair the base'],
  'recovery.later': ['Plus tard', 'Later'],
  'recovery.startupTitle': ['Quillbeam n’a pas pu démarrer', 'Quillbeam could not start'],
  'recovery.damaged': ['La base de Quillbeam est endommagée', 'Quillbeam’s base is damaged'],
  'recovery.detail': [
    'La base est le fichier {{path}}. Vos dossiers de chantier sur le disque ne sont pas concernés.\n\nVous pouvez la réparer maintenant : Quillbeam garde d’abord une copie vérifiée de la base et de ses journaux dans un dossier « quillbeam.db.preserved-… » à côté, reprend dans une base neuve tout ce qui peut encore être lu, puis vous dit ce qui manque. Vous pouvez aussi afficher le fichier, ou tout laisser en l’état et réessayer plus tard. Une récupération interrompue doit être terminée avant la réouverture. Si elle échoue encore, ne supprimez ni le fichier de récupération ni les copies : affichez ce dossier et contactez {{address}} pour être accompagné.\n\n{{reason}}\n\nSi une version corrigée existe, elle se télécharge pendant que cette fenêtre est ouverte et s’installe à la fermeture.',
    'The database is the file {{path}}. Your project folders on disk are not affected.\n\nYou can repair it now: Quillbeam first keeps a verified copy of the database and its journals in a neighbouring “quillbeam.db.preserved-…” folder, carries all that can still be read into a fresh database, then tells you what is missing. You can also reveal the file, or leave everything as it is and try again later. An interrupted recovery must finish before the database can reopen. If it still fails, do not delete the recovery marker or any copies: reveal this folder and contact {{address}} for assistance.\n\n{{reason}}\n\nIf a corrected version is available, it downloads while this window is open and installs when you quit.',
  ],
  'recovery.startupDetail': [
    'Aucune base n’a été effacée. Conservez le profil et ses sauvegardes. Vérifiez les droits d’accès et utilisez une version compatible avant de réessayer.\n\nBase : {{path}}\nErreur : {{reason}}',
    'No database has been cleared. Keep the profile and its backups. Check access permissions and use a compatible version before trying again.\n\nDatabase: {{path}}\nError: {{reason}}',
  ],

  'repaired.title': ['La base est réparée', 'The base is repaired'],
  'repaired.ok': ['Compris', 'Got it'],
  'repaired.nothing': ['Tout a pu être repris, rien ne manque.', 'Everything could be read, nothing is missing.'],
  'repaired.emptyTitle': ['La base n’a pas pu être relue', 'The base could not be read'],
  'repaired.empty': [
    'Rien n’a pu en être repris : Quillbeam repart d’une base vide, sans vos registres, vos comptes-rendus ni vos réglages. Vos dossiers de chantier sur le disque sont intacts : ouvrez-les à nouveau, leurs pièces seront relues.',
    'Nothing could be taken over from it: Quillbeam starts with an empty base, without your registers, your reports or your settings. Your site folders on disk are untouched: open them again, and their documents will be read anew.',
  ],
  'repaired.missing': ['Ceci n’a pas pu être relu :', 'This could not be read any more:'],
  'repaired.unnamed': ['Un chantier', 'A site'],
  'repaired.stakeholders_one': ['{{count}} intervenant', '{{count}} stakeholder'],
  'repaired.stakeholders_other': ['{{count}} intervenants', '{{count}} stakeholders'],
  'repaired.actions_one': ['{{count}} action', '{{count}} action'],
  'repaired.actions_other': ['{{count}} actions', '{{count}} actions'],
  'repaired.reports_one': ['{{count}} compte-rendu', '{{count}} report'],
  'repaired.reports_other': ['{{count}} comptes-rendus', '{{count}} reports'],
  'repaired.pieces_one': ['{{count}} pièce', '{{count}} document'],
  'repaired.pieces_other': ['{{count}} pièces', '{{count}} documents'],
  'repaired.worksheets_one': ['{{count}} feuille', '{{count}} worksheet'],
  'repaired.worksheets_other': ['{{count}} feuilles', '{{count}} worksheets'],
  'repaired.others_one': ['{{count}} ligne du journal', '{{count}} line of the journal'],
  'repaired.others_other': ['{{count}} lignes du journal', '{{count}} lines of the journal'],
  'repaired.document': ['le compte-rendu en préparation', 'the report in preparation'],
  'repaired.everything': ['tout, sauf son dossier sur le disque', 'everything but its folder on disk'],
  'repaired.entry': [
    'le lien avec son dossier — « Reconnecter le dossier déplacé » dans les Réglages le rétablit',
    'the link to its folder — “Reconnect a moved folder” in Settings restores it',
  ],
  'repaired.settings': ['les réglages et les modèles connectés', 'the settings and the connected models'],
  'repaired.secrets': [
    'les clés des modèles ou la connexion à Microsoft 365',
    'the keys of models or the sign-in to Microsoft 365',
  ],
  'repaired.issues': [
    'une partie de ce qui était noté des comptes-rendus diffusés',
    'part of what was noted about issued reports',
  ],
  'repaired.unnamedRest': [
    'peut-être d’autres éléments : la liste de ce que contenait la base est illisible',
    'perhaps more: the list of what the base held cannot be read',
  ],
  'repaired.folder': [
    'Les pièces qui viennent d’un fichier reprennent leur place à l’ouverture du chantier : son dossier est relu.',
    'Documents that come from a file take their place again when the site opens: its folder is read anew.',
  ],
  'repaired.copy': ['La copie complète reste ici : {{archive}}', 'The whole copy stays here: {{archive}}'],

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
  'dialog.exportRegisterTitle': ['Exporter le registre', 'Export the register'],
  'dialog.exportRegisterFile': ['Registre {{name}}.xlsx', 'Register {{name}}.xlsx'],
  'dialog.excelFilter': ['Classeur Excel', 'Excel workbook'],
  'dialog.localFolderTitle': ['Dossier local du chantier', 'Local site folder'],

  'export.sheet': ['Registre', 'Register'],
  'export.ref': ['N°', 'No.'],
  'export.description': ['Action', 'Action'],
  'export.trade': ['Lot', 'Trade'],
  'export.owner': ['Entreprise', 'Contractor'],
  'export.deadline': ['Échéance', 'Deadline'],
  'export.status': ['Statut', 'Status'],
  'export.openedInReport': ['Ouverte au CR', 'Opened in report'],
  'export.postponements': ['Reports', 'Postponed'],

  'model.unexpectedAnswer': ['réponse inattendue', 'unexpected answer'],
  'model.notConfigured': ['Modèle non configuré', 'No model configured'],
  'reading.local': ['lecture locale (confiance {{confidence}} %)', 'local reading (confidence {{confidence}}%)'],

  'oauth.successTitle': [
    'Quillbeam est connecté à votre compte Microsoft.',
    'Quillbeam is connected to your Microsoft account.',
  ],
  'oauth.successBody': [
    'Vous pouvez fermer cet onglet et revenir à Quillbeam.',
    'You can close this tab and go back to Quillbeam.',
  ],
  'oauth.failureTitle': ['La connexion n’a pas abouti.', 'Sign-in did not complete.'],
  'oauth.failureBody': [
    'Revenez à Quillbeam et réessayez ; si votre organisation demande l’accord d’un administrateur, il lui suffit d’approuver « Quillbeam Desktop » une fois.',
    'Go back to Quillbeam and try again; if your organisation requires an administrator’s consent, they only need to approve “Quillbeam Desktop” once.',
  ],
  'openrouter.callback.noAuth': [
    'OpenRouter n’a pas renvoyé d’autorisation. Revenez à Quillbeam.',
    'OpenRouter returned no authorisation. Go back to Quillbeam.',
  ],
  'openrouter.callback.unknown': [
    'Cette page ne correspond à aucune connexion en cours.',
    'This page does not match any sign-in under way.',
  ],
  'openrouter.callback.already': [
    'C’est déjà fait. Vous pouvez revenir à Quillbeam.',
    'Already done. You can go back to Quillbeam.',
  ],
  'openrouter.callback.localOnly': [
    'Quillbeam ne peut plus joindre ce service : rien n’a été échangé.',
    'Quillbeam can no longer reach this service: nothing was exchanged.',
  ],
  'openrouter.callback.done': ['C’est fait. Vous pouvez revenir à Quillbeam.', 'Done. You can go back to Quillbeam.'],

  'feedback.bug': ['Problème', 'Problem'],
  'feedback.idea': ['Idée', 'Idea'],
  'feedback.installId': ['Identifiant d’installation : {{id}}', 'Installation identifier: {{id}}'],
  'feedback.retiredInstallId': [
    'Identifiant d’installation précédent (les mesures sont désactivées) : {{id}}',
    'Previous installation identifier (the measures are switched off): {{id}}',
  ],
  'feedback.attach': ['Fichier de diagnostic à joindre : {{path}}', 'Diagnostic file to attach: {{path}}'],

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
