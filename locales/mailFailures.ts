import { texts } from './pair.ts'

// Why a mail did not leave, or the mailbox could not be read, as `store.…`. Each text in French, then in English.
export const mailFailures = texts({
  'mailEnd.perhapsSent': [
    'Microsoft 365 n’a pas confirmé l’envoi : le message est peut-être parti. Vérifiez vos Éléments envoyés avant de réessayer.',
    'Microsoft 365 did not confirm the sending: the message may have left. Check your Sent Items before retrying.',
  ],
  'mailEnd.earlierTry': [
    '{{reason}} Un envoi précédent est peut-être parti : vérifiez vos Éléments envoyés.',
    '{{reason}} An earlier sending may have left: check your Sent Items.',
  ],
  'mailEnd.unconfirmed': ['Envoi non confirmé', 'Sending not confirmed'],
  'mailEnd.notTaken': ['Microsoft 365 n’a pas pris le message.', 'Microsoft 365 did not take the message.'],

  'mailUnread.since': [
    'Boîte non relevée depuis le {{date}} à {{time}} : une réponse peut y attendre.',
    'Mailbox not read since {{date}} at {{time}}: an answer may be waiting there.',
  ],
  'mailUnread.never': [
    'Boîte pas encore relevée : une réponse peut y attendre.',
    'Mailbox not read yet: an answer may be waiting there.',
  ],
  'mailUnread.signIn': [
    'Reconnectez votre compte Microsoft dans les Réglages',
    'Connect your Microsoft account again in Settings',
  ],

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
  'mailReason.mailboxFull': [
    'Votre boîte Microsoft est pleine — faites de la place dans Outlook, puis réessayez.',
    'Your Microsoft mailbox is full — make room in Outlook, then try again.',
  ],
  'mailReason.noMailbox': [
    'Ce compte Microsoft n’a pas de boîte en ligne — connectez dans Réglages → Comptes celui qui reçoit vos emails.',
    'This Microsoft account has no online mailbox — in Settings → Accounts, connect the one that receives your email.',
  ],
  'mailReason.folderDeleted': [
    'Le dossier Outlook lié à ce chantier n’existe plus — déliez la boîte, puis choisissez-en un autre.',
    'The Outlook folder linked to this site no longer exists — unlink the mailbox, then choose another one.',
  ],
  'mailReason.throttled': [
    'Microsoft 365 limite les requêtes — réessayez dans quelques minutes.',
    'Microsoft 365 is throttling requests — try again in a few minutes.',
  ],
  'mailReason.tooLong': [
    'Le message est trop long pour être remis à votre messagerie. Raccourcissez-le, ou copiez-le dans un email.',
    'The message is too long to be handed to your mail client. Shorten it, or copy it into an email.',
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
})

// `main.…`: when the mail program did not open, or cannot take the whole message.
export const mailProgramFailures = texts({
  'noMailProgram.title': ['Aucune messagerie ne s’est ouverte', 'No mail program opened'],
  'noMailProgram.detail': [
    'Vous pouvez écrire à cette adresse depuis votre navigateur : {{recipient}}',
    'You can write to this address from your browser: {{recipient}}',
  ],
  'noMailProgram.ok': ['Compris', 'Got it'],

  'mail.pasteText': [
    '(À remplacer : collez ici le texte du message avec {{key}}. Il était trop long pour venir seul et attend dans le presse-papiers.)',
    '(To be replaced: paste the text of the message here with {{key}}. It was too long to come by itself and waits on the clipboard.)',
  ],
  'mail.pasteAll': [
    '(À remplacer : collez ici le texte du message avec {{key}}. Il attend dans le presse-papiers avec, en première ligne, les destinataires, à remettre à leur place.)',
    '(To be replaced: paste the text of the message here with {{key}}. It waits on the clipboard with the recipients as its first line, for you to put in their place.)',
  ],
})
