import { texts } from './pair.ts'

// What is said of a new version. Each text in French, then in English.

// `settings.…`: under "About".
export const updateInSettings = texts({
  'update.beta': [
    'Ce poste reçoit les versions en avance (canal bêta).',
    'This machine takes versions early (beta channel).',
  ],
  'update.downloaded': [
    'La version {{version}} est prête — elle s’installe au redémarrage.',
    'Version {{version}} is ready — it installs on restart.',
  ],
  'update.available': [
    'La version {{version}} se télécharge en arrière-plan.',
    'Version {{version}} is downloading in the background.',
  ],
  'update.checking': ['Vérification en cours…', 'Checking…'],
  'update.error': ['Mise à jour impossible pour l’instant — {{message}}', 'Update not possible for now — {{message}}'],
  'update.upToDate': ['Vous avez la dernière version.', 'You have the latest version.'],
  'update.idle': [
    'Les mises à jour se vérifient au lancement, puis toutes les six heures.',
    'Updates are checked at launch, then every six hours.',
  ],
  'update.notConfigured': [
    'Les mises à jour ne sont pas configurées dans cette version.',
    'Updates are not configured in this build.',
  ],
  'update.restart': ['Redémarrer pour installer', 'Restart to install'],
  'update.check': ['Vérifier les mises à jour', 'Check for updates'],
  'update.notes': ['Ce qui a changé dans cette version', 'What changed in this version'],
  'update.reason.notSigned': [
    'la version proposée n’a pas pu être authentifiée ; rien n’a été installé.',
    'the version on offer could not be authenticated; nothing was installed.',
  ],
  'update.reason.damaged': [
    'le fichier reçu n’est pas celui qui était annoncé ; rien n’a été installé.',
    'the file received is not the one announced; nothing was installed.',
  ],
  'update.reason.refused': [
    'la nouvelle version ne démarre pas sur ce poste ; vous gardez celle-ci jusqu’à la suivante.',
    'the new version does not start on this machine; you keep this one until the next.',
  ],
  'update.reason.interrupted': [
    'l’essai de la nouvelle version a été interrompu ; il sera repris.',
    'the trial of the new version was interrupted; it will be tried again.',
  ],
  'update.reason.unreachable': ['le serveur des mises à jour est injoignable.', 'the update server cannot be reached.'],
  'update.reason.readOnly': [
    'Quillbeam ne peut pas écrire dans le dossier où il est installé.',
    'Quillbeam cannot write to the folder it is installed in.',
  ],
  'update.reason.diskFull': ['le disque est plein.', 'the disk is full.'],
})

// `shell.…`: in the bar at the bottom of the window.
export const updateInStatusBar = texts({
  'status.updateReady': ['Nouvelle version prête · Redémarrer', 'New version ready · Restart'],
  'status.updateReadyTitle': [
    'La version {{version}} est téléchargée. Un redémarrage l’installe — jamais pendant un enregistrement.',
    'Version {{version}} is downloaded. A restart installs it — never during a recording.',
  ],
})
