import { texts } from './pair.ts'

// What the store writes into a site's document or says in a notice. Each text in French, then in English. A written text
// is never translated again: `piece.toSort` and the first words of `reminder.draftOpened` and `reminder.sending` are
// recognised later in either language.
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

  defaultFirmName: ['Mon cabinet', 'My firm'],
  defaultCoordinatorName: ['Votre nom (Réglages)', 'Your name (Settings)'],
  theCoordinator: ['l’OPC', 'the coordinator'],
  firm: ['Cabinet', 'Firm'],

  'activity.postponed': [
    '{{ref}} reportée au {{date}} depuis le dossier',
    '{{ref}} postponed to {{date}} from the dossier',
  ],
  'activity.closed': ['{{ref}} soldée depuis le dossier', '{{ref}} closed from the dossier'],
  'activity.opened': ['{{ref}} ouverte depuis le dossier', '{{ref}} opened from the dossier'],
  'activity.reminderSent': ['Relance envoyée — {{company}} ({{refs}})', 'Reminder sent — {{company}} ({{refs}})'],
  'activity.reminderFailed': ['Relance non envoyée — {{company}}', 'Reminder not sent — {{company}}'],
  'activity.reportIssued': ['CR {{reference}} diffusé', 'Report {{reference}} issued'],
  'activity.reportIssuedDetail_one': ['{{count}} destinataire — {{title}}', '{{count}} recipient — {{title}}'],
  'activity.reportIssuedDetail_other': ['{{count}} destinataires — {{title}}', '{{count}} recipients — {{title}}'],

  'model.ollama': ['Ollama — local', 'Ollama — local'],
  'model.callAt': ['à {{time}}', 'at {{time}}'],
  'model.callOn': ['le {{day}} à {{time}}', 'on {{day}} at {{time}}'],

  'tool.model': ['modèle', 'model'],
  'tool.mailClient': ['Messagerie', 'Mail client'],
  'tool.mailClientDemo': ['Messagerie (démo)', 'Mail client (demo)'],

  'journal.worksheetDetail': [
    '{{read}} pièces lues · {{cited}} citées · {{proposals}} propositions',
    '{{read}} documents read · {{cited}} cited · {{proposals}} proposals',
  ],
  'journal.worksheetRewritten': ['{{ref}} relue par le modèle', '{{ref}} reviewed by the model'],
  'journal.worksheetRewrittenDetail': [
    '{{cited}} citations · {{proposals}} propositions · {{model}}',
    '{{cited}} citations · {{proposals}} proposals · {{model}}',
  ],
  'journal.validatedBy': ['{{ref}} — validée par {{who}}', '{{ref}} — validated by {{who}}'],
  'journal.reminderHandedOver': [
    'Relance remise à votre messagerie — {{company}}',
    'Reminder handed to your mail client — {{company}}',
  ],
  'journal.reminderSent': ['Relance envoyée — {{company}}', 'Reminder sent — {{company}}'],
  'journal.reminderUnconfirmed': ['Relance non confirmée — {{company}}', 'Reminder not confirmed — {{company}}'],
  'journal.reminderFailed': ['Relance non envoyée — {{company}}', 'Reminder not sent — {{company}}'],
  'journal.pieceRead': ['{{ref}} lue par le modèle', '{{ref}} read by the model'],
  'journal.pieceDescribed': ['{{ref}} décrite par le modèle', '{{ref}} described by the model'],
  'journal.pieceReadDetail': ['{{nature}} · {{n}} caractères', '{{nature}} · {{n}} characters'],
  'journal.commitmentsDetected_one': ['{{ref}} — {{count}} engagement détecté', '{{ref}} — {{count}} commitment found'],
  'journal.commitmentsDetected_other': [
    '{{ref}} — {{count}} engagements détectés',
    '{{ref}} — {{count}} commitments found',
  ],
  'journal.replyReceived': ['Réponse reçue à {{ref}}', 'Reply received to {{ref}}'],
  'journal.sheetUpdated': ['Fiche du chantier mise à jour', 'Site sheet updated'],
  'journal.openedByHand': ['{{ref}} ouverte à la main', '{{ref}} opened by hand'],
  'journal.actionDetail': [
    '{{description}} — {{owner}} · {{trade}} · échéance {{deadline}}',
    '{{description}} — {{owner}} · {{trade}} · due {{deadline}}',
  ],
  'journal.correctedByHand': ['{{ref}} corrigée à la main', '{{ref}} corrected by hand'],
  'journal.registerImported_one': ['Registre importé — {{count}} action', 'Register imported — {{count}} action'],
  'journal.registerImported_other': ['Registre importé — {{count}} actions', 'Register imported — {{count}} actions'],
  'journal.registerRefTaken': ['{{before}}, déjà prise, devient {{ref}}', '{{before}}, already taken, becomes {{ref}}'],
  'journal.fetchFailed': ['Relevé de la boîte impossible', 'Mailbox fetch failed'],
  'journal.fetched_one': ['Boîte relevée — {{count}} nouveau message', 'Mailbox fetched — {{count}} new message'],
  'journal.fetched_other': ['Boîte relevée — {{count}} nouveaux messages', 'Mailbox fetched — {{count}} new messages'],
  'journal.fetchedDetail': ['{{email}} → Emails/ du dossier', '{{email}} → the dossier’s Emails/'],
  'journal.folderReread_one': ['Dossier relu — {{count}} fichier', 'Folder re-read — {{count}} file'],
  'journal.folderReread_other': ['Dossier relu — {{count}} fichiers', 'Folder re-read — {{count}} files'],
  'journal.newPieces_one': ['{{count}} nouvelle pièce', '{{count}} new document'],
  'journal.newPieces_other': ['{{count}} nouvelles pièces', '{{count}} new documents'],
  'journal.removedPieces_one': ['{{count}} retirée (fichier disparu)', '{{count}} removed (file gone)'],
  'journal.removedPieces_other': ['{{count}} retirées (fichier disparu)', '{{count}} removed (files gone)'],
  'journal.fieldDetail': ['{{refs}} — Youenn Prado, app mobile', '{{refs}} — Youenn Prado, mobile app'],
  'journal.emailRead': ['Email lu dans la boîte du chantier', 'Email read in the site inbox'],
  'journal.ocrRead': ['{{ref}} lue par OCR', '{{ref}} read by OCR'],
  'journal.ocrDetail': [
    '{{rows}} lignes · {{commitments}} engagements détectés',
    '{{rows}} lines · {{commitments}} commitments found',
  ],
  'journal.reportIssued': ['{{reference}} diffusé', '{{reference}} issued'],
  'journal.openedCount_one': ['{{count}} action ouverte', '{{count}} action opened'],
  'journal.openedCount_other': ['{{count}} actions ouvertes', '{{count}} actions opened'],
  'journal.postponedCount_one': ['{{count}} reportée', '{{count}} postponed'],
  'journal.postponedCount_other': ['{{count}} reportées', '{{count}} postponed'],
  'journal.morningRound_one': [
    'Tournée du matin — {{count}} feuille planifiée',
    'Morning round — {{count}} scheduled worksheet',
  ],
  'journal.morningRound_other': [
    'Tournée du matin — {{count}} feuilles planifiées',
    'Morning round — {{count}} scheduled worksheets',
  ],
  'journal.morningRoundDetail': [
    'Relances à envoyer et points en souffrance, à valider sur la table.',
    'Reminders to send and outstanding points, to validate on the table.',
  ],
  'journal.commitmentsIntegrated': ['{{refs}} — engagements intégrés', '{{refs}} — commitments added'],
  'journal.registerUndated_one': [
    '{{count}} action sans échéance, importée sans date',
    '{{count}} action with no deadline, imported with no date',
  ],
  'journal.registerUndated_other': [
    '{{count}} actions sans échéance, importées sans date',
    '{{count}} actions with no deadline, imported with no date',
  ],
  'journal.folderUnreachable': ['Dossier du chantier illisible', 'Site folder could not be read'],
  'journal.folderAnsweredEmpty': ['Dossier du chantier vu vide', 'Site folder came back empty'],
  'journal.folderAnsweredEmptyDetail': [
    'Aucune pièce retirée : un dossier vide et un dossier injoignable se ressemblent trop.',
    'Nothing removed from the dossier: an empty folder and an unreachable one look far too alike.',
  ],
  'journal.registerHeld': [
    'Registre en attente : {{file}} — {{count}} action(s) non importée(s)',
    'Register on hold: {{file}} — {{count}} action(s) not imported',
  ],
  'journal.registerDismissed': ['Registre écarté : {{file}}', 'Register set aside: {{file}}'],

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

  'reason.modelUnreachable': ['le service du modèle ne répond pas', 'the model’s service is not answering'],
  'reason.keyRefused': ['clé refusée par le fournisseur', 'key refused by the provider'],
  'reason.modelNotFound': ['déploiement ou modèle introuvable', 'deployment or model not found'],
  'reason.rateOrCredit': [
    'le fournisseur a refusé : limite de débit ou crédit épuisé',
    'the provider refused: throughput limit or exhausted credit',
  ],
  'reason.providerAnswered': ['le fournisseur a répondu {{status}}', 'the provider answered {{status}}'],
  'reason.modelTimeout': ['le modèle a dépassé le délai', 'the model timed out'],
  'reason.modelUnusable': ['la réponse du modèle était inutilisable', 'the model’s answer was unusable'],
  'reason.treatmentChanged': [
    'le traitement a été éteint ou modifié entre-temps',
    'the treatment was switched off or changed meanwhile',
  ],
  'reason.keyUnreadable': [
    'la clé enregistrée est illisible sur ce poste',
    'the saved key cannot be read on this machine',
  ],
  'reason.noModel': ['aucun modèle configuré', 'no model configured'],
  'reason.closedByCoordinator': ['soldée par l’OPC', 'closed by the coordinator'],
  'reason.postponedByCoordinator': ['reportée par l’OPC', 'postponed by the coordinator'],
  'reason.carriedInMeeting': ['repris en séance', 'carried over in the meeting'],
  'reason.writtenCommitment': ['engagement écrit {{company}}', 'written commitment {{company}}'],

  'rewrite.keptArchived': ['vous l’aviez classée au dossier', 'you had filed it in the dossier'],
  'rewrite.keptEdited': ['vous aviez modifié un brouillon', 'you had edited a draft'],
  'rewrite.keptHandled': ['vous aviez déjà traité une proposition', 'you had already handled a proposal'],

  'proposal.postponed': [
    '{{ref}} reportée au {{date}} — reportée ×{{n}}',
    '{{ref}} postponed to {{date}} — postponed ×{{n}}',
  ],
  'proposal.closed': ['{{ref}} soldée', '{{ref}} closed'],
  'proposal.opened': ['{{ref}} ouverte — échéance {{date}}', '{{ref}} opened — due {{date}}'],
  'proposal.filed': ['{{ref}} classée au dossier', '{{ref}} filed in the dossier'],
  'proposal.refused': ['Refusé : {{reason}}', 'Refused: {{reason}}'],
  'proposal.validated': ['Validée', 'Validated'],
  'proposal.ignored': ['Ignorée', 'Ignored'],

  'reminder.sending': ['Envoi à {{name}} depuis {{from}}…', 'Sending to {{name}} from {{from}}…'],
  'reminder.draftOpened': [
    'Brouillon ouvert dans votre messagerie pour {{name}} — {{ref}}',
    'Draft opened in your mail client for {{name}} — {{ref}}',
  ],
  'reminder.sent': ['Envoyée à {{name}} — {{ref}}', 'Sent to {{name}} — {{ref}}'],
  'reminder.sentFrom': ['Envoyée à {{name}} depuis {{from}}', 'Sent to {{name}} from {{from}}'],
  'reminder.interrupted': [
    'L’envoi a été interrompu — vérifiez vos Éléments envoyés avant de réessayer.',
    'Sending was interrupted — check your Sent Items before retrying.',
  ],
  'reminder.mayHaveLeft': [
    'Microsoft 365 n’a pas confirmé l’envoi : la relance est peut-être partie. Vérifiez vos Éléments envoyés avant de réessayer.',
    'Microsoft 365 did not confirm the sending: the reminder may have left. Check your Sent Items before retrying.',
  ],
  'reminder.refused': ['Microsoft 365 n’a pas pris la relance.', 'Microsoft 365 did not take the reminder.'],
  'reminder.mailClientRefused': [
    'Votre messagerie ne s’est pas ouverte — la relance reste à envoyer.',
    'Your mail client did not open — the reminder still has to be sent.',
  ],

  'size.bytes': ['{{n}} o', '{{n}} B'],
  'size.kb': ['{{n}} Ko', '{{n}} KB'],
  'size.mb': ['{{n}} Mo', '{{n}} MB'],

  'piece.fromWorksheet': ['depuis {{ref}} · Quillbeam', 'from {{ref}} · Quillbeam'],
  'piece.reminderMeta': ['à {{name}} · {{company}}', 'to {{name}} · {{company}}'],
  'piece.reminderViaMailClient': [' · via votre messagerie', ' · via your mail client'],
  'piece.worksheetMeta_one': ['{{ref}} · {{count}} pièce citée', '{{ref}} · {{count}} document cited'],
  'piece.worksheetMeta_other': ['{{ref}} · {{count}} pièces citées', '{{ref}} · {{count}} documents cited'],
  'piece.originSiteFolder': ['dossier du chantier', 'site folder'],
  'piece.originLocalFolder': ['dossier local', 'local folder'],
  'piece.originDropped': ['déposée', 'dropped'],
  'piece.registerImported_one': [
    '{{heading}} {{count}} ligne importée : {{refs}}.',
    '{{heading}} {{count}} row imported: {{refs}}.',
  ],
  'piece.registerImported_other': [
    '{{heading}} {{count}} lignes importées : {{refs}}.',
    '{{heading}} {{count}} rows imported: {{refs}}.',
  ],
  'piece.registerRenumbered_one': [
    '{{heading}} {{count}} ligne reprise, sous une référence du registre.',
    '{{heading}} {{count}} row taken in, under a reference of the register.',
  ],
  'piece.registerRenumbered_other': [
    '{{heading}} {{count}} lignes reprises, sous les références du registre.',
    '{{heading}} {{count}} rows taken in, under the register’s references.',
  ],
  'piece.registerLines_one': [
    '{{heading}} {{count}} ligne reprise ; le classeur ne les numérote pas.',
    '{{heading}} {{count}} row taken in; the workbook does not number them.',
  ],
  'piece.registerLines_other': [
    '{{heading}} {{count}} lignes reprises ; le classeur ne les numérote pas.',
    '{{heading}} {{count}} rows taken in; the workbook does not number them.',
  ],
  'piece.photoDropped': [
    'Photo déposée le {{day}} — {{name}} ({{size}}).',
    'Photo dropped on {{day}} — {{name}} ({{size}}).',
  ],
  'piece.photoArrived': [
    'Photo arrivée le {{day}} — {{name}} ({{size}}).',
    'Photo arrived on {{day}} — {{name}} ({{size}}).',
  ],
  'piece.pieceDropped': [
    'Pièce déposée le {{day}} — {{name}} ({{size}}).',
    'Document dropped on {{day}} — {{name}} ({{size}}).',
  ],
  'piece.pieceArrived': [
    'Pièce arrivée le {{day}} — {{name}} ({{size}}).',
    'Document arrived on {{day}} — {{name}} ({{size}}).',
  ],
  'piece.willBeRead': [
    'Le contenu sera lu par la reconnaissance de texte (image ou scan).',
    'The content will be read by text recognition (image or scan).',
  ],
  'piece.notReadable': ['Contenu non lisible par l’indexeur.', 'Content not readable by the indexer.'],
  'piece.readError': ['Erreur : {{error}}.', 'Error: {{error}}.'],
  'piece.tooHeavy': [
    '{{name}} ({{size}}) — trop lourde pour être lue par Quillbeam (limite {{limit}}) ; ouvrez-la depuis le dossier.',
    '{{name}} ({{size}}) — too heavy for Quillbeam to read (limit {{limit}}); open it from the folder.',
  ],
  'piece.emptyFile': ['{{name}} ({{size}}) — fichier vide.', '{{name}} ({{size}}) — empty file.'],
  'piece.stateRead': ['lue', 'read'],
  'piece.stateNotRead': ['non lue', 'not read'],
  'piece.stateToRead': ['à lire', 'to read'],
  'piece.stateIndexed': ['indexée', 'indexed'],
  'piece.stateUnreadable': ['illisible', 'unreadable'],
  'piece.onePhoto': ['1 photo', '1 photo'],
  'piece.pages_one': ['{{count}} page', '{{count}} page'],
  'piece.pages_other': ['{{count}} pages', '{{count}} pages'],
  'piece.tooHeavyToRead': [
    'Trop lourde pour être lue (limite {{limit}}) — ouvrez-la depuis le dossier.',
    'Too heavy to be read (limit {{limit}}) — open it from the folder.',
  ],
  'piece.couldNotOpen': [
    'Le fichier n’a pas pu être ouvert ({{error}}) — ouvrez-le depuis le dossier.',
    'The file could not be opened ({{error}}) — open it from the folder.',
  ],
  'piece.readBy': ['lue par {{model}}', 'read by {{model}}'],
  'piece.describedBy': ['décrite par {{model}}', 'described by {{model}}'],
  'piece.noText': ['aucun texte trouvé', 'no text found'],
  'piece.pageCount_one': ['{{count}} page', '{{count}} page'],
  'piece.pageCount_other': ['{{count}} pages', '{{count}} pages'],
  'piece.toSort': ['à trier', 'to sort'],
  'piece.replyReceived': ['réponse reçue {{date}}', 'reply received {{date}}'],
  'piece.registerHeld': [
    '{{heading}} {{count}} ligne(s) en attente : la façon dont le classeur écrit ses dates n’est pas lisible, rien n’est entré au registre. À trancher dans Registre.',
    '{{heading}} {{count}} line(s) waiting: how this workbook writes its dates cannot be read, so nothing has entered the register. Decide in Register.',
  ],

  'fileFailure.password': ['protégé par un mot de passe', 'protected by a password'],
  'fileFailure.otherFormat': [
    'autre format que son nom ne l’annonce, ou protégé par un mot de passe',
    'not in the format that its name announces, or protected by a password',
  ],
  'fileFailure.damaged': ['endommagé', 'damaged'],
  'fileFailure.tooLarge': ['trop volumineux une fois ouvert', 'too large once opened'],
  'fileFailure.unsupported': ['format non lisible sur ce poste', 'format that this machine cannot read'],
  'fileFailure.tooLong': ['lecture abandonnée, trop longue', 'given up, as reading took too long'],
  'fileFailure.denied': ['accès refusé', 'access denied'],
  'fileFailure.inUse': ['ouvert dans un autre programme', 'open in another program'],
  'fileFailure.notFound': ['introuvable', 'not found'],
  'fileFailure.outOfReach': ['disque ou réseau indisponible', 'disk or network unavailable'],
  'fileFailure.dropAgain': [
    'hors du dossier du chantier, à déposer de nouveau',
    'outside the site folder, to be dropped again',
  ],
  'fileFailure.unknown': ['contenu inattendu ou endommagé', 'unexpected or damaged content'],
  'fileFailure.notWatched': ['surveillance impossible', 'could not be watched'],

  'mailReason.notConnected': [
    'Aucun compte Microsoft connecté — Réglages → Comptes.',
    'No Microsoft account connected — Settings → Accounts.',
  ],
  'mailReason.sessionExpired': [
    'La session Microsoft a expiré — reconnectez le compte dans Réglages → Comptes.',
    'The Microsoft session expired — reconnect the account in Settings → Accounts.',
  ],
  'mailReason.otherAccount': [
    'Cette boîte a été liée avec un autre compte — déliez-la, puis reliez-la.',
    'This mailbox was linked with another account — unlink it, then link it again.',
  ],
  'mailReason.throttled': [
    'Microsoft 365 limite les requêtes — réessayez dans quelques minutes.',
    'Microsoft 365 is throttling requests — try again in a few minutes.',
  ],
  'mailReason.timeout': [
    'Microsoft 365 n’a pas répondu à temps — réessayez.',
    'Microsoft 365 did not answer in time — try again.',
  ],
  'mailReason.attachmentTooHeavy': [
    'La pièce jointe dépasse 3 Mo — envoyez-la depuis votre messagerie.',
    'The attachment exceeds 3 MB — send it from your mail client.',
  ],
  'mailReason.attachmentOutside': [
    'La pièce jointe n’est pas dans le dossier du chantier.',
    'The attachment is not in the site folder.',
  ],
  'mailReason.unreachable': [
    'Microsoft 365 injoignable — vérifiez la connexion réseau.',
    'Microsoft 365 unreachable — check the network connection.',
  ],
  'mailReason.notRegistered': [
    'Cette version de Quillbeam n’est pas enregistrée auprès de Microsoft. Glissez les messages dans le dossier du chantier ; les relances passent par votre messagerie.',
    'This build of Quillbeam has no Microsoft registration. Drag messages into the site folder; reminders go through your mail client.',
  ],
  'mailReason.noKeyStore': [
    'Ce poste n’offre pas de trousseau de clés : la connexion ne pourrait pas être gardée en sûreté.',
    'This machine offers no key store: the sign-in could not be kept safely.',
  ],
  'mailReason.signInAbandoned': [
    'Le navigateur n’est pas revenu de la page de Microsoft. Si elle demande l’accord d’un administrateur, il lui suffit d’approuver « Quillbeam Desktop » une fois.',
    'The browser did not come back from Microsoft’s page. If it asks for an administrator’s consent, they only need to approve “Quillbeam Desktop” once.',
  ],
  'mailReason.signInRefused': [
    'La connexion a été annulée ou refusée sur la page de Microsoft.',
    'The sign-in was cancelled or refused on Microsoft’s page.',
  ],
  'mailReason.folderAway': [
    'Le dossier du chantier n’est pas à sa place — les messages arriveront à son retour.',
    'The site folder is not in its place — the messages will come once it is back.',
  ],
  'mailReason.diskRefused': [
    'Le dossier du chantier n’a pas pu être lu ou écrit — vérifiez l’espace disque et vos droits.',
    'The site folder could not be read or written — check free disk space and your rights.',
  ],
  'mailReason.messageLeft': [
    'Tous les messages ne sont pas arrivés. Ceux qui manquent sont nommés dans la boîte du chantier, et redemandés à chaque relevé.',
    'Not every message has arrived. The missing ones are named in the site inbox, and asked for again at each fetch.',
  ],
  'mailReason.interrupted': [
    'Le relevé a été interrompu — le suivant apportera le reste.',
    'The fetch was interrupted — the next one brings the rest.',
  ],
  'mailReason.strangeAnswer': [
    'La réponse ne semble pas venir de Microsoft 365 — vérifiez la connexion réseau.',
    'The answer does not seem to come from Microsoft 365 — check the network connection.',
  ],
  'mailReason.answered': ['Microsoft 365 a répondu {{status}}.', 'Microsoft 365 answered {{status}}.'],

  'recipient.client': ['Maîtrise d’ouvrage', 'Client'],
  'recipient.designer': ['Maîtrise d’œuvre', 'Designer'],

  'draft.pdfInterrupted': ['la génération a été interrompue — réessayez', 'the generation was interrupted — retry'],
  'draft.sendInterrupted': [
    'l’envoi a été interrompu par la fermeture — vérifiez vos Éléments envoyés avant de réessayer',
    'sending was interrupted by the close — check your Sent Items before retrying',
  ],
  'draft.runInterrupted': [
    'La génération a été interrompue — relancez-la.',
    'The generation was interrupted — run it again.',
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
})
