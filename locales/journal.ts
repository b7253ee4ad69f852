import { texts } from './pair.ts'

// Each text in French, then in English.
export const journal = texts({
  eyebrow: ['Traçabilité', 'Traceability'],
  title: ['Journal de Quillbeam', 'Quillbeam journal'],
  intro: [
    'Ce que Quillbeam a lu, proposé et envoyé — et ce que vous avez validé.',
    'What Quillbeam read, proposed and sent — and what you validated.',
  ],
  'done.title': ['Ce que Quillbeam a fait', 'What Quillbeam did'],
  'done.empty': [
    'Rien encore — le journal s’écrit au fil des questions, des validations et des envois.',
    'Nothing yet — the journal fills in as you ask, validate and send.',
  ],
  'activity.title': ['Activité du chantier', 'Site activity'],
  'activity.empty': [
    'Rien encore — les comptes-rendus diffusés, les emails et les mouvements du registre s’inscrivent ici.',
    'Nothing yet — issued reports, emails and register changes are recorded here.',
  ],

  'link.worksheet': ['Ouvrir la feuille sur la table', 'Open the worksheet on the table'],
  'link.piece': ['Ouvrir la pièce', 'Open the document'],
  'link.action': ['Voir l’action au registre', 'See the action in the register'],
  'link.report': ['Ouvrir le compte-rendu', 'Open the report'],

  'tag.agent': ['AG', 'AG'],
  'tag.pilot': ['PI', 'PI'],
  'tag.worksheet': ['FT', 'WS'],
  'tag.validation': ['OK', 'OK'],
  'tag.sending': ['EM', 'EM'],
  'tag.ocr': ['OC', 'OC'],
  'tag.field': ['PH', 'PH'],
  'tag.report': ['CR', 'CR'],
  'tag.email': ['EM', 'EM'],
  'tag.dossier': ['IX', 'IX'],
})

// What the journal and the list of recent activity hold of each event, as `store.…`.
export const entries = texts({
  'activity.postponed': [
    '{{ref}} reportée au {{date}} depuis le dossier',
    '{{ref}} postponed to {{date}} from the dossier',
  ],
  'activity.closed': ['{{ref}} soldée depuis le dossier', '{{ref}} closed from the dossier'],
  'activity.opened': ['{{ref}} ouverte depuis le dossier', '{{ref}} opened from the dossier'],
  'activity.reminderFailed': ['Relance non envoyée — {{company}}', 'Reminder not sent — {{company}}'],
  'activity.reportIssued': ['CR {{reference}} diffusé', 'Report {{reference}} issued'],
  'activity.reportUnsent': ['CR {{reference}} diffusé · non envoyé', 'Report {{reference}} issued · not sent'],
  'activity.reportPerhapsSent': [
    'CR {{reference}} diffusé · peut-être envoyé',
    'Report {{reference}} issued · perhaps sent',
  ],
  'activity.reportIssuedDetail_one': ['{{count}} destinataire — {{title}}', '{{count}} recipient — {{title}}'],
  'activity.reportIssuedDetail_other': ['{{count}} destinataires — {{title}}', '{{count}} recipients — {{title}}'],

  'tool.model': ['modèle', 'model'],
  'tool.mailClient': ['Messagerie', 'Mail client'],
  'tool.mailClientDemo': ['Messagerie (démo)', 'Mail client (demo)'],

  'journal.proposals_one': ['{{count}} proposition', '{{count}} proposal'],
  'journal.proposals_other': ['{{count}} propositions', '{{count}} proposals'],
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
  'journal.listFollowed_one': [
    'Registre mis à jour d’après votre liste — {{count}} action',
    'Register updated from your list — {{count}} action',
  ],
  'journal.listFollowed_other': [
    'Registre mis à jour d’après votre liste — {{count}} actions',
    'Register updated from your list — {{count}} actions',
  ],
  'journal.registerRefTaken': ['{{before}}, déjà prise, devient {{ref}}', '{{before}}, already taken, becomes {{ref}}'],
  'journal.fetchFailed': ['Relevé de la boîte impossible', 'Mailbox fetch failed'],
  'journal.fetched_one': ['Boîte relevée — {{count}} nouveau message', 'Mailbox fetched — {{count}} new message'],
  'journal.fetched_other': ['Boîte relevée — {{count}} nouveaux messages', 'Mailbox fetched — {{count}} new messages'],
  'journal.fetchedDetail': ['{{email}} → Emails/ du dossier', '{{email}} → the dossier’s Emails/'],
  'journal.folderReread_one': ['Dossier relu — {{count}} fichier', 'Folder re-read — {{count}} file'],
  'journal.folderReread_other': ['Dossier relu — {{count}} fichiers', 'Folder re-read — {{count}} files'],
  'journal.newPieces_one': ['{{count}} nouvelle pièce', '{{count}} new document'],
  'journal.newPieces_other': ['{{count}} nouvelles pièces', '{{count}} new documents'],
  'journal.filesGone_one': ['{{count}} pièce retirée — fichier disparu', '{{count}} document removed — file gone'],
  'journal.filesGone_other': [
    '{{count}} pièces retirées — fichiers disparus',
    '{{count}} documents removed — files gone',
  ],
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
  'journal.reportUnsent': ['{{reference}} diffusé · non envoyé', '{{reference}} issued · not sent'],
  'journal.reportPerhapsSent': ['{{reference}} diffusé · peut-être envoyé', '{{reference}} issued · perhaps sent'],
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
  'journal.listCopy': ['Copie laissée hors du registre : {{file}}', 'Copy left out of the register: {{file}}'],
  'journal.listCopyDetail': ['Le registre suit {{list}}.', 'The register follows {{list}}.'],
  'journal.registerDismissed': ['Registre écarté : {{file}}', 'Register set aside: {{file}}'],
})
