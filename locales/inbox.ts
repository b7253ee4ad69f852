import { texts } from './pair.ts'

// Each text in French, then in English.
export const inbox = texts({
  'eyebrow.real': [
    '{{code}} — Microsoft 365 ou messages glissés depuis Outlook',
    '{{code}} — Microsoft 365 or messages dragged from Outlook',
  ],
  'eyebrow.demo': ['{{code}} — {{address}} · démo', '{{code}} — {{address}} · demo'],
  title: ['Boîte du chantier', 'Site inbox'],
  'intro.real': [
    'Chaque message du chantier est lu ; avec un modèle, les engagements pris par écrit deviennent des propositions au registre — solder, reporter, créer — que vous validez.',
    'Every message of the site is read; with a model, commitments made in writing become proposals to the register — close, postpone, create — that you validate.',
  ],
  'intro.demo': [
    'Les engagements reçus par écrit sont extraits et proposés au registre. Un clic : solder, reporter, créer. Rien n’est retapé.',
    'Commitments received in writing are extracted and proposed to the register. One click: close, postpone, create. Nothing is retyped.',
  ],

  empty: [
    'Aucun email au dossier. Glissez un message depuis Outlook (.msg) ou Mail (.eml) dans le dossier du chantier : il est lu et, avec un modèle, ses engagements sont extraits et proposés au registre.',
    'No email in the dossier. Drag a message from Outlook (.msg) or Mail (.eml) into the site folder: it is read and, with a model, its commitments are extracted and proposed to the register.',
  ],
  unknownSender: ['Expéditeur inconnu', 'Unknown sender'],
  reading: ['Lecture en cours…', 'Reading…'],
  noCommitments: ['Aucun engagement relevé', 'No commitment found'],
  review: ['Examiner les propositions', 'Review the proposals'],
  reviewTitle: [
    'La feuille « Ce qui a changé » propose chaque engagement au registre',
    'The “What changed” worksheet proposes each commitment to the register',
  ],
  openPiece: ['Ouvrir la pièce', 'Open the document'],
  integrate: ['Intégrer au registre', 'Add to the register'],
  integrated: ['Intégré au registre', 'Added to the register'],
  ignored: ['Ignoré', 'Ignored'],
  'disposition.close': ['Solder {{ref}}', 'Close {{ref}}'],
  'disposition.postpone': ['Reporter {{ref}} au {{date}}', 'Postpone {{ref}} to {{date}}'],
  'disposition.create': ['Nouvelle action au registre', 'New action in the register'],

  'microsoft.hint': [
    'Connectez le compte Microsoft du cabinet dans les Réglages : la boîte de ce chantier se relèvera d’elle-même, chaque message devenant un fichier du dossier.',
    'Connect the firm’s Microsoft account in Settings: this site’s mailbox will fetch itself, each message becoming a file of the dossier.',
  ],

  'link.title': ['Lier la boîte de {{email}} à ce chantier', 'Link {{email}}’s mailbox to this site'],
  'link.folder': ['Dossier Outlook du chantier', 'The site’s Outlook folder'],
  'link.loadingFolders': ['Lecture des dossiers…', 'Reading the folders…'],
  'link.noFolder': ['— aucun dossier, la boîte de réception seule —', '— no folder, the inbox only —'],
  'link.alsoInbox': [
    'Aussi la boîte de réception, pour les expéditeurs connus du chantier',
    'Also the inbox, for the site’s known senders',
  ],
  'link.alsoInboxHint': [
    'intervenants du registre, MOA, MOE — les autres messages ne sont pas lus',
    'register stakeholders, client, designer — other messages are not read',
  ],
  'link.allCopied': [
    'Tous les messages des personnes suivies sont copiés dans Emails/, quel qu’en soit le sujet.',
    'All messages from the people followed are copied into Emails/, whatever they are about.',
  ],
  'link.notFollowed_one': [
    'Une entreprise sans adresse n’est pas suivie : {{firms}}',
    'One firm without an address isn’t followed: {{firms}}',
  ],
  'link.notFollowed_other': [
    '{{count}} entreprises sans adresse ne sont pas suivies : {{firms}}',
    '{{count}} firms without an address aren’t followed: {{firms}}',
  ],
  'link.submit': ['Lier et relever', 'Link and fetch'],
  'link.retryTitle': ['Relire la liste des dossiers Outlook', 'Re-read the list of Outlook folders'],

  'mailbox.folderWithInbox': [
    'Dossier Outlook « {{name}} » + boîte de réception (expéditeurs connus)',
    'Outlook folder “{{name}}” + inbox (known senders)',
  ],
  'mailbox.folder': ['Dossier Outlook « {{name}} »', 'Outlook folder “{{name}}”'],
  'mailbox.inbox': ['Boîte de réception', 'Inbox'],
  'mailbox.metaFetched': [
    '{{email}} · relevée le {{date}} à {{time}} · toutes les 10 minutes · les messages arrivent dans Emails/',
    '{{email}} · fetched {{date}} at {{time}} · every 10 minutes · messages land in Emails/',
  ],
  'mailbox.metaNever': [
    '{{email}} · pas encore relevée · toutes les 10 minutes · les messages arrivent dans Emails/',
    '{{email}} · not fetched yet · every 10 minutes · messages land in Emails/',
  ],
  'mailbox.left_one': [
    'Un message n’a pas pu être relevé. Il est redemandé à chaque relevé, et reste lisible dans Outlook :',
    'One message could not be fetched. It is asked for again at each fetch, and can still be read in Outlook:',
  ],
  'mailbox.left_other': [
    '{{count}} messages n’ont pas pu être relevés. Ils sont redemandés à chaque relevé, et restent lisibles dans Outlook :',
    '{{count}} messages could not be fetched. They are asked for again at each fetch, and can still be read in Outlook:',
  ],
  'mailbox.noSubject': ['sans objet', 'no subject'],
  incomplete: ['Relevé incomplet', 'Fetch incomplete'],
  'mailbox.fetchNow': ['Relever maintenant', 'Fetch now'],
  'mailbox.fetching': ['Relevé…', 'Fetching…'],
  'mailbox.unlink': ['Délier', 'Unlink'],

  foldersUnavailable: ['Dossiers Outlook indisponibles', 'Outlook folders unavailable'],
  'linked.title': ['Boîte liée', 'Mailbox linked'],
  'linked.folderAndInbox': ['Dossier Outlook « {{name}} » + boîte de réception', 'Outlook folder “{{name}}” + inbox'],
  'linked.folder': ['Dossier Outlook « {{name}} »', 'Outlook folder “{{name}}”'],
  'linked.inboxOnly': ['Boîte de réception, expéditeurs du chantier', 'Inbox, the site’s senders'],
  linkFailed: ['Boîte non liée', 'Mailbox not linked'],
  unlinkFailed: ['Boîte toujours liée', 'Mailbox still linked'],
  'fetched.title': ['Boîte relevée', 'Mailbox fetched'],
  'fetched.message_one': ['{{count}} nouveau message au dossier', '{{count}} new message in the dossier'],
  'fetched.message_other': ['{{count}} nouveaux messages au dossier', '{{count}} new messages in the dossier'],
  'fetched.none': ['Rien de nouveau.', 'Nothing new.'],
  fetchFailed: ['Relevé impossible', 'Fetch failed'],
})
