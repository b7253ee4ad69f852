import { texts } from './pair.ts'

// What the dossier says of a piece, as `store.…`: its particulars, what stands for a text that could not be read, and why.
// Each text in French, then in English.
export const pieces = texts({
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
  'piece.registerCopy': [
    '{{heading}} autre exemplaire de {{name}} ; rien n’en entre au registre sans votre accord.',
    '{{heading}} another copy of {{name}}; nothing of it enters the register without your word.',
  ],
  'piece.registerExport': [
    '{{heading}} export du registre ; rien n’en entre au registre sans votre accord.',
    '{{heading}} an export of the register; nothing of it enters the register without your word.',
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
  'piece.onlyAttachments': [
    'Message sans texte. Pièces jointes : {{names}}.',
    'Message without a text. Attachments: {{names}}.',
  ],
  'piece.emptyMessage': ['Message sans texte.', 'Message without a text.'],
  'piece.emptyFile': ['{{name}} ({{size}}) — fichier vide.', '{{name}} ({{size}}) — empty file.'],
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
})

// `dossier.…`: the view of a piece.
export const pieceView = texts({
  'piece.outsideFolder': [
    'Ce fichier est hors du dossier du chantier — ouvrez-le depuis le Finder.',
    'This file is outside the site folder — open it from the Finder.',
  ],
  'piece.escape': ['Échap', 'Esc'],
  'piece.backToWorksheet': ['Retour à la feuille {{ref}}', 'Back to worksheet {{ref}}'],
  'piece.fileNotOpened': ['Fichier non ouvert', 'File not opened'],
  'piece.fileNotRevealed': ['Fichier non révélé', 'File not revealed'],
  'piece.openFile': ['Ouvrir le fichier', 'Open the file'],
  'piece.revealFile': ['Afficher dans le dossier', 'Show in the folder'],
  'piece.message': ['Message', 'Message'],
  'piece.summaryDecisions': ['Synthèse et décisions', 'Summary and decisions'],
  'piece.indexedContent': ['Contenu indexé', 'Indexed content'],
  'piece.commitments': ['Engagements relevés', 'Commitments found'],
  'piece.nothingToIntegrate': ['Rien à intégrer', 'Nothing to add'],
  'piece.alreadyHandled': ['Cet email a déjà été traité.', 'This email was already handled.'],
  'piece.orLetProposeHint': [
    'ou laissez Quillbeam le proposer dans une feuille.',
    'or let Quillbeam propose it in a worksheet.',
  ],
  'piece.commitmentsHint': [
    'Chaque engagement devient une proposition au registre — solder, reporter, créer — que vous validez.',
    'Each commitment becomes a proposal to the register — close, postpone, create — that you validate.',
  ],
  'piece.ask': ['Demander', 'Ask'],
  'piece.askAboutAction': [
    'Que dit le dossier sur {{ref}} ? — {{description}}',
    'What does the dossier say about {{ref}}? — {{description}}',
  ],
  'piece.compareWithPrevious': ['Comparer avec le compte-rendu précédent', 'Compare with the previous report'],
  'piece.compareQuestion': ['Compare le CR {{a}} et le CR {{b}}', 'Compare report {{a}} with report {{b}}'],
  'piece.checkConsistency': ['Vérifier la cohérence avec le registre', 'Check consistency with the register'],
  'piece.otherPieces': ['Autres pièces sur {{ref}}', 'Other documents on {{ref}}'],
  'piece.provenance': [
    'Type et date proposés par Quillbeam d’après le fichier et son contenu : le document lui-même peut porter une autre date.',
    'Kind and date proposed by Quillbeam from the file and its content: the document itself may carry another date.',
  ],
})

// `labels.…`: the kinds of pieces.
export const pieceKinds = texts({
  'pieceKind.report': ['Compte-rendu', 'Report'],
  'pieceKind.email': ['Email reçu', 'Email received'],
  'pieceKind.teams': ['Réunion en ligne', 'Online meeting'],
  'pieceKind.plan': ['Plan', 'Drawing'],
  'pieceKind.schedule': ['Planning', 'Schedule'],
  'pieceKind.contract': ['Marché — CCTP', 'Contract — specifications'],
  'pieceKind.pv': ['PV — essais', 'Test record'],
  'pieceKind.doe': ['DOE', 'As-built file'],
  'pieceKind.photos': ['Photos', 'Photos'],
  'pieceKind.note': ['Note de visite', 'Site visit note'],
  'pieceKind.reminder': ['Relance envoyée', 'Reminder sent'],
  'pieceKind.worksheet': ['Feuille de travail', 'Worksheet'],

  // The prefixes of piece references, the same in both languages.
  'pieceTag.report': ['CR', 'CR'],
  'pieceTag.email': ['EM', 'EM'],
  'pieceTag.teams': ['TM', 'TM'],
  'pieceTag.plan': ['PL', 'PL'],
  'pieceTag.schedule': ['PG', 'PG'],
  'pieceTag.contract': ['MA', 'MA'],
  'pieceTag.pv': ['PV', 'PV'],
  'pieceTag.doe': ['DO', 'DO'],
  'pieceTag.photos': ['PH', 'PH'],
  'pieceTag.note': ['NT', 'NT'],
  'pieceTag.reminder': ['RL', 'RL'],
  'pieceTag.worksheet': ['FT', 'FT'],
})

// `main.…`: who read a scan, when no model did.
export const localReading = texts({
  'reading.local': ['lecture locale (confiance {{confidence}} %)', 'local reading (confidence {{confidence}}%)'],
})
