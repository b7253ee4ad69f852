import { texts } from './pair.ts'

// When the window hangs or has stopped, and when work under way keeps it from reloading or closing, as `main.…`. Each
// text in French, then in English.
export const crashesAndClosing = texts({
  'hung.title': ['Quillbeam ne répond plus', 'Quillbeam is not responding'],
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

// `shell.…`: what stands in the place of a screen that could not be drawn.
export const brokenScreen = texts({
  broken: [
    'Quillbeam a rencontré une erreur d’affichage. Rien n’est perdu : la base et le dossier sont sur votre poste.',
    'Quillbeam hit a display error. Nothing is lost: the base and the folder are on your computer.',
  ],

  brokenUnsaved: [
    'Quillbeam a rencontré une erreur d’affichage, et les dernières modifications ne sont pas encore enregistrées. Libérez de la place sur le disque, puis rechargez.',
    'Quillbeam hit a display error, and the last changes are not saved yet. Free some space on the disk, then reload.',
  ],
  reload: ['Recharger', 'Reload'],
  reloadUnsaved: ['Recharger sans enregistrer', 'Reload without saving'],
})
