import { texts } from './pair.ts'

// What the store says of the site as a whole. Each text in French, then in English.
export const store = texts({
  'browser.appOnly': ['Dans l’application seulement', 'In the application only'],
  'browser.nativeOnly': ['Dans l’application native.', 'In the native application.'],

  'frozen.title': ['Chantier en lecture seule', 'Site read-only'],
  'frozen.newer': [
    'Ce chantier a été enregistré par une version plus récente de Quillbeam. Rien n’y est modifié : mettez Quillbeam à jour pour le retrouver.',
    'This site was saved by a newer version of Quillbeam. Nothing in it is changed: update Quillbeam to find it again.',
  ],
  'frozen.older': [
    'Ce chantier a été enregistré par une version plus ancienne de Quillbeam, que celle-ci ne sait pas lire. Rien n’y est modifié — signalez-le depuis Réglages › Retours.',
    'This site was saved by an older version of Quillbeam, which this one cannot read. Nothing in it is changed — report it from Settings › Feedback.',
  ],
  'frozen.archived': [
    'Archive en lecture seule. Les données ci-dessous sont celles conservées lors de l’archivage ; les fichiers externes peuvent avoir changé.',
    'Read-only archive. These are the data saved when archived; external files may have changed.',
  ],

  'frozen.changing': [
    'Une opération est en cours sur ce chantier. Vous pourrez le modifier dès qu’elle sera finie.',
    'An operation on this site is under way. You can edit it as soon as it has ended.',
  ],

  defaultFirmName: ['Mon cabinet', 'My firm'],
  defaultCoordinatorName: ['Votre nom (Réglages)', 'Your name (Settings)'],
  theCoordinator: ['l’OPC', 'the coordinator'],
  firm: ['Cabinet', 'Firm'],

  'model.ollama': ['Ollama — local', 'Ollama — local'],
  'model.callAt': ['à {{time}}', 'at {{time}}'],
  'model.callOn': ['le {{day}} à {{time}}', 'on {{day}} at {{time}}'],
})
