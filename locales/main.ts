import { texts } from './pair.ts'

// What the main part says by itself: its dialogs and menu, the pages after a sign-in, the register's workbook. Each text
// in French, then in English. The maker's mailbox comes in as {{address}}.
export const main = texts({
  'recovery.title': ['Quillbeam n’a pas pu ouvrir sa base', 'Quillbeam could not open its base'],
  'recovery.quit': ['Quitter', 'Quit'],
  'recovery.reveal': ['Afficher le fichier', 'Reveal the file'],
  'recovery.fresh': ['Repartir d’une base vide', 'Start on an empty base'],
  'recovery.startupTitle': ['Quillbeam n’a pas pu démarrer', 'Quillbeam could not start'],
  'recovery.detail': [
    'La base est le fichier {{path}}. Vos dossiers de chantier sur le disque ne sont pas concernés.\n\nVous pouvez quitter et réessayer, afficher le fichier, ou repartir d’une base vide. Cette dernière option conserve d’abord une copie vérifiée de la base et de ses journaux dans un dossier « quillbeam.db.preserved-… » à côté. Vos réglages et travaux enregistrés restent dans cette copie ; ils ne sont pas transférés dans la base vide. Une récupération interrompue doit être terminée avant la réouverture. Si elle échoue encore, ne supprimez ni le fichier de récupération ni les copies : affichez ce dossier et contactez {{address}} pour être accompagné.\n\n{{reason}}\n\nSi une version corrigée existe, elle se télécharge pendant que cette fenêtre est ouverte et s’installe à la fermeture.',
    'The database is the file {{path}}. Your project folders on disk are not affected.\n\nYou can quit and try again, reveal the file, or start with an empty database. The last option first keeps a verified copy of the database and its journals in a neighbouring “quillbeam.db.preserved-…” folder. Your settings and saved work remain in that copy; they are not transferred to the empty database. An interrupted recovery must finish before the database can reopen. If it still fails, do not delete the recovery marker or any copies: reveal this folder and contact {{address}} for assistance.\n\n{{reason}}\n\nIf a corrected version is available, it downloads while this window is open and installs when you quit.',
  ],
  'recovery.startupDetail': [
    'Aucune base n’a été effacée. Conservez le profil et ses sauvegardes. Vérifiez les droits d’accès et utilisez une version compatible avant de réessayer.\n\nBase : {{path}}\nErreur : {{reason}}',
    'No database has been cleared. Keep the profile and its backups. Check access permissions and use a compatible version before trying again.\n\nDatabase: {{path}}\nError: {{reason}}',
  ],

  'menu.edit': ['Édition', 'Edit'],
  'menu.view': ['Affichage', 'View'],
  'menu.site': ['Chantier', 'Site'],
  'menu.openSite': ['Ouvrir un dossier de chantier…', 'Open a site folder…'],
  'menu.reindex': ['Réindexer le dossier', 'Re-index the folder'],
  'menu.feedback': ['Envoyer un retour…', 'Send feedback…'],
  'menu.thirdPartyNotices': ['Licences des composants tiers', 'Third-party licences'],
  'menu.navigation': ['Navigation', 'Navigation'],
  'menu.beatField': ['Le terrain arrive (photos + note)', 'Field material arrives (photos + note)'],
  'menu.beatOcrNote': ['Lire une note manuscrite (OCR)', 'Read a handwritten note (OCR)'],
  'menu.beatOcrSlip': ['Lire un bordereau photographié (OCR)', 'Read a photographed delivery slip (OCR)'],
  'menu.beatEmail': ['Un email arrive (Outlook)', 'An email arrives (Outlook)'],
  'menu.beatPilot': ['Simulation : dépôt dans une GED', 'Simulation: filing into a DMS'],
  'menu.beatAgent': ['Lancer l’agent « préparer + relancer »', 'Run the “prepare + remind” agent'],
  'menu.beatReport': ['Générer le compte-rendu (réunion enregistrée)', 'Generate the report (recorded meeting)'],
  'menu.literacy': ['Ce que le modèle rate', 'What the model gets wrong'],
  'menu.search': ['Rechercher dans le dossier', 'Search the dossier'],
  'menu.settings': ['Réglages', 'Settings'],
  'menu.resetDemo': ['Réinitialiser la démo', 'Reset the demo'],
  'menu.window': ['Fenêtre', 'Window'],
  'menu.about': ['À propos de Quillbeam', 'About Quillbeam'],
  'menu.quit': ['Quitter Quillbeam', 'Quit Quillbeam'],
  'menu.undo': ['Annuler', 'Undo'],
  'menu.redo': ['Rétablir', 'Redo'],
  'menu.cut': ['Couper', 'Cut'],
  'menu.copy': ['Copier', 'Copy'],
  'menu.paste': ['Coller', 'Paste'],
  'menu.selectAll': ['Tout sélectionner', 'Select all'],
  'menu.reload': ['Recharger', 'Reload'],
  'menu.developerTools': ['Outils de développement', 'Developer tools'],
  'menu.actualSize': ['Taille réelle', 'Actual size'],
  'menu.zoomIn': ['Zoom avant', 'Zoom in'],
  'menu.zoomOut': ['Zoom arrière', 'Zoom out'],
  'menu.fullScreen': ['Plein écran', 'Full screen'],
  'menu.minimise': ['Réduire', 'Minimise'],
  'menu.zoom': ['Agrandir', 'Zoom'],
  'menu.close': ['Fermer', 'Close'],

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
