import { texts } from './pair.ts'

// The notices that appear for a moment in a corner of the window: a title, and mostly a detail. Those of the settings,
// the connections and a report stand with them. Each text in French, then in English.

// `store.…`: after something was done to the site, such as an import.
export const storeNotices = texts({
  'toast.modelDown': ['Modèle indisponible', 'Model unavailable'],
  'toast.modelDownDetail': [
    '{{reason}} — la première version de la feuille est conservée.',
    '{{reason}} — the first version of the worksheet is kept.',
  ],
  'toast.missingAddress': ['Adresse manquante', 'Missing address'],
  'toast.missingAddressDetail': [
    '{{company}} n’a pas d’adresse — renseignez-la dans Registre → Intervenants.',
    '{{company}} has no address — fill it in under Register → Stakeholders.',
  ],
  'toast.reminderSent': ['Relance envoyée', 'Reminder sent'],
  'toast.reminderSentDetail': ['{{to}} — depuis {{from}}', '{{to}} — from {{from}}'],
  'toast.reminderUnconfirmed': ['Relance non confirmée', 'Reminder not confirmed'],
  'toast.reminderFailed': ['Relance non envoyée', 'Reminder not sent'],
  'toast.pieceNotRead': ['Pièce non lue', 'Document not read'],
  'toast.pieceTooHeavyIndexing': [
    '{{name}} dépasse {{limit}} — listée au dossier, ouvrez-la depuis le dossier.',
    '{{name}} exceeds {{limit}} — listed in the dossier, open it from the folder.',
  ],
  'toast.pieceTooHeavyPages': [
    '{{name}} dépasse {{limit}} — listée, pas lue.',
    '{{name}} exceeds {{limit}} — listed, not read.',
  ],
  'toast.registerImported': ['Registre importé', 'Register imported'],
  'toast.registerImportedDetail_one': [
    '{{count}} action lue depuis le classeur.',
    '{{count}} action read from the workbook.',
  ],
  'toast.registerImportedDetail_other': [
    '{{count}} actions lues depuis le classeur.',
    '{{count}} actions read from the workbook.',
  ],
  'toast.listFollowed': ['Registre mis à jour d’après votre liste', 'Register updated from your list'],
  'toast.listFollowedDetail': [
    'L’échéance ou l’entreprise a changé : {{refs}}.',
    'The deadline or the firm has changed: {{refs}}.',
  ],
  'toast.registersRead_one': [
    '{{count}} action lue dans les classeurs du dossier.',
    '{{count}} action read from the workbooks in the folder.',
  ],
  'toast.registersRead_other': [
    '{{count}} actions lues dans les classeurs du dossier.',
    '{{count}} actions read from the workbooks in the folder.',
  ],
  'toast.msNative': [
    'La connexion Microsoft s’exécute dans la fenêtre native.',
    'Signing in to Microsoft runs in the native window.',
  ],
  'toast.msConnected': ['Compte Microsoft connecté', 'Microsoft account connected'],
  'toast.msFailed': ['Connexion non aboutie', 'Sign-in did not complete'],
  'toast.msConsent': [
    'Votre organisation demande l’accord d’un administrateur : il lui suffit d’approuver « Quillbeam Desktop » une fois.',
    'Your organisation requires an administrator’s consent: they only need to approve “Quillbeam Desktop” once.',
  ],
  'toast.registerExported': ['Registre exporté', 'Register exported'],
  'toast.folderUnreachable': ['Dossier du chantier illisible', 'Site folder could not be read'],
  'toast.folderUnreachableDetail': [
    'Le dossier n’a pas pu être lu — disque, partage ou droits. Le dossier affiché est celui de la dernière lecture.',
    'The folder could not be read — the drive, the share or the permissions. What you see is the last reading of it.',
  ],
  'toast.tooManyFiles': ['Trop de fichiers d’un coup', 'Too many files at once'],
  'toast.tooManyFilesDetail': [
    '{{count}} fichiers au-delà de {{limit}} n’ont pas été repris — déposez-les en plusieurs fois.',
    '{{count}} files beyond {{limit}} were not taken in — add them in several goes.',
  ],

  'saveFailed.title': ['Enregistrement impossible', 'Could not save'],
  'saveFailed.detail': [
    'Gardez Quillbeam ouvert : vos dernières modifications ne sont pas encore enregistrées. Vérifiez l’espace disque et consultez le journal dans Réglages.',
    'Keep Quillbeam open: your latest changes have not been saved yet. Check free disk space and the log in Settings.',
  ],

  'siteNotLoaded.title': ['Chantier non ouvert', 'Site not opened'],
  'siteNotLoaded.detail': [
    '{{name}} n’a pas pu être lu. Rien n’y est modifié : réessayez, ou consultez le journal dans Réglages.',
    '{{name}} could not be read. Nothing in it is changed: try again, or see the log in Settings.',
  ],

  'localFolder.lost': ['Dossier lié introuvable', 'Linked folder not found'],
  'localFolder.lostDetail': [
    'Quillbeam ne suit plus ce dossier. Choisissez-le à nouveau dans Réglages.',
    'Quillbeam is no longer following that folder. Pick it again in Settings.',
  ],

  'browser.appOnly': ['Dans l’application seulement', 'In the application only'],
  'browser.nativeOnly': ['Dans l’application native.', 'In the native application.'],
})

// `shell.…`: after something was done in the window, such as opening a site.
export const shellNotices = texts({
  'toast.demoScene': ['Scène de démonstration', 'Demo scene'],
  'toast.demoSceneDetail': [
    'Les scènes se jouent sur le chantier de démonstration — ouvrez KPR dans la barre de gauche.',
    'Scenes play on the demo site — open KPR in the left bar.',
  ],
  'toast.folderReread': ['Dossier relu', 'Folder re-read'],
  'toast.siteRereadDetail': [
    'Le chantier repart de son dossier, tel qu’il est.',
    'The site starts again from its folder, as it is.',
  ],
  'toast.reindexedDetail': ['Les fichiers du chantier sont réindexés.', 'The site’s files are being re-indexed.'],
  'toast.demoReset': ['Démo réinitialisée', 'Demo reset'],
  'toast.demoResetDetail': ['Le dossier est revenu au 15 juillet, 9h00.', 'The dossier is back to 15 July, 9:00.'],
  'toast.siteOpened': ['Chantier ouvert', 'Site opened'],
  'toast.siteOpenedDetail': ['{{code}} — {{name}} · lecture du dossier…', '{{code}} — {{name}} · reading the folder…'],
  'toast.fieldArrived': ['Le terrain est arrivé', 'Field material has arrived'],
  'toast.fieldArrivedDetail': [
    'Youenn Prado — {{refs}} depuis l’app mobile',
    'Youenn Prado — {{refs}} from the mobile app',
  ],
  'toast.alreadyArrived': ['Déjà arrivé', 'Already arrived'],
  'toast.alreadyArrivedDetail': [
    'Les pièces de ce matin sont déjà au dossier.',
    'This morning’s documents are already in the dossier.',
  ],
  'toast.emailRead': ['Outlook — nouvel email lu', 'Outlook — new email read'],
  'toast.emailReadDetail': ['{{author}} — {{title}}', '{{author}} — {{title}}'],
  'toast.alreadyReceived': ['Déjà reçu', 'Already received'],
  'toast.alreadyReceivedDetail': [
    'L’email de la MOE est déjà dans la boîte.',
    'The architect’s email is already in the inbox.',
  ],
  'toast.folder': ['Dossier', 'Folder'],
  'toast.fileToRead': ['{{name}} — à lire {{ref}}', '{{name}} — to read {{ref}}'],
  'toast.fileNotRead': ['{{name}} — non lue {{ref}}', '{{name}} — not read {{ref}}'],
  'toast.fileIndexed': ['{{name}} — indexée {{ref}}', '{{name}} — indexed {{ref}}'],
  'toast.mailFetched': ['Boîte relevée', 'Mailbox fetched'],
  'toast.newMessage_one': ['{{count}} nouveau message au dossier', '{{count}} new message in the dossier'],
  'toast.newMessage_other': ['{{count}} nouveaux messages au dossier', '{{count}} new messages in the dossier'],
  'toast.dropped_one': ['Pièce déposée', 'Document dropped'],
  'toast.dropped_other': ['{{count}} pièces déposées', '{{count}} documents dropped'],
  'toast.dropRefused': ['Dépôt refusé', 'Drop refused'],
  'toast.dropRefusedDetail': [
    'Un des fichiers appartient au dossier d’un autre chantier. Rien n’a été ajouté.',
    'One of the files belongs to another site’s folder. Nothing was added.',
  ],
  'toast.folderNotOpened': ['Dossier non ouvert', 'Folder not opened'],
  'toast.restartLater': ['Redémarrage reporté', 'Restart postponed'],
  'toast.restartLater_recording': [
    'Un enregistrement est en cours — redémarrez après la réunion. La version s’installera de toute façon à la prochaine fermeture.',
    'A recording is running — restart after the meeting. The version installs anyway the next time you quit.',
  ],
  'toast.restartLater_run': [
    'Un compte-rendu est en cours de rédaction — redémarrez quand il est sur la feuille.',
    'A report is being written — restart once it is on the sheet.',
  ],
  'toast.restartLater_sending': [
    'Une diffusion est en cours — redémarrez quand elle est terminée.',
    'A diffusion is in progress — restart once it is done.',
  ],

  'native.title': ['Dans l’application', 'In the application'],
  'native.openFolder': [
    'L’ouverture d’un dossier passe par la fenêtre native.',
    'Opening a folder goes through the native window.',
  ],
})
