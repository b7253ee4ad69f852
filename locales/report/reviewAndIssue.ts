import { texts } from '../pair.ts'

// A new report from its draft on: correcting it, issuing and sending it. Each text in French, then in English.
export const reviewAndIssue = texts({
  'gate.pdfMissing': ['le PDF manque — générez-le, puis réessayez', 'the PDF is missing — generate it, then retry'],
  'gate.mailClientFailed': ['votre messagerie ne s’est pas ouverte', 'your mail client did not open'],
  'gate.sheet': ['Brouillon prêt — relisez, corrigez, puis diffusez.', 'Draft ready — review, correct, then issue.'],
  'gate.sheetHint': [
    '{{newActions}} · {{postponed}} · {{recipients}} avec adresse{{channel}}.',
    '{{newActions}} · {{postponed}} · {{recipients}} with an address{{channel}}.',
  ],
  'gate.toOpen_one': ['{{count}} action à ouvrir', '{{count}} action to open'],
  'gate.toOpen_other': ['{{count}} actions à ouvrir', '{{count}} actions to open'],
  'gate.postponed_one': ['{{count}} reportée', '{{count}} postponed'],
  'gate.postponed_other': ['{{count}} reportées', '{{count}} postponed'],
  'gate.channelMailbox': [' · envoi depuis {{email}}', ' · sent from {{email}}'],
  'gate.channelMailClient': [' · brouillon dans votre messagerie', ' · draft in your mail client'],
  'gate.noAddress': ['Sans adresse : {{firms}}', 'No address: {{firms}}'],
  'gate.asked': [
    'Connus seulement par un email. Faut-il leur envoyer les comptes-rendus ?',
    'Known only from an email. Should they get the reports?',
  ],
  'gate.writers_one': ['Ajouter la personne qui a écrit au chantier', 'Add the person who has written to the site'],
  'gate.writers_other': [
    'Ajouter l’une des {{count}} personnes qui ont écrit au chantier',
    'Add one of the {{count}} people who have written to the site',
  ],
  'gate.addSender': ['Envoyer les comptes-rendus à {{email}}', 'Send reports to {{email}}'],
  'gate.declineSender': ['Ne pas envoyer de compte-rendu à {{email}}', 'Send no reports to {{email}}'],
  'sheet.severalCalled': [
    'Qui est « {{name}} » ? L’action n’est à personne tant que vous ne le dites pas :',
    'Who is “{{name}}”? The action is nobody’s until you say so:',
  ],
  'gate.to': ['à {{emails}}', 'to {{emails}}'],
  'gate.issued': [
    '{{reference}} diffusé — le document est figé, le registre continue de vivre.',
    '{{reference}} issued — the document is frozen, the register keeps living.',
  ],
  'gate.pdfSaved': ['PDF enregistré — {{file}}', 'PDF saved — {{file}}'],
  'gate.pdfFailed': ['PDF non généré — {{reason}}', 'PDF not generated — {{reason}}'],
  'gate.pdfPending': ['PDF en cours…', 'PDF in progress…'],
  'gate.sentTo': [
    'envoyé à {{recipients}} depuis {{from}}, le PDF joint',
    'sent to {{recipients}} from {{from}}, PDF attached',
  ],
  'gate.sendingTo': ['envoi à {{recipients}} depuis {{from}}…', 'sending to {{recipients}} from {{from}}…'],
  'gate.sendUnconfirmed': ['envoi non confirmé — {{reason}}', 'sending not confirmed — {{reason}}'],
  'gate.sendFailed': ['envoi impossible — {{reason}}', 'could not send — {{reason}}'],
  'gate.mailClientOpen': [
    'le message est ouvert dans votre messagerie — glissez-y le PDF',
    'the message is open in your mail client — drag the PDF into it',
  ],
  'gate.noRecipient': [
    'aucun destinataire avec adresse (Registre → Intervenants, Fiche)',
    'no recipient with an address (Register → Stakeholders, Site sheet)',
  ],
  'gate.yourMailbox': ['votre boîte', 'your mailbox'],
  'gate.issue': ['Diffuser', 'Issue'],
  'gate.issueFromMailbox': ['Diffuser depuis ma boîte', 'Issue from my mailbox'],
  'gate.toRecipients': ['à {{recipients}}', 'to {{recipients}}'],
  'gate.deadlineMissing': ['Échéance manquante : {{refs}}', 'Deadline missing: {{refs}}'],
  'gate.retryPdf': ['Réessayer le PDF', 'Retry the PDF'],
  'gate.retrySend': ['Réessayer l’envoi', 'Retry sending'],
  'gate.showPdf': ['Afficher le PDF', 'Show the PDF'],
  'gate.closeTitle': ['Fermer quand même ?', 'Close anyway?'],
  'gate.closeUnsent': [
    'L’envoi n’est pas confirmé. La liste des comptes-rendus le dira, et le proposera à nouveau.',
    'The sending is not confirmed. The list of reports will say so, and offer it again.',
  ],
  'gate.unusableAddress': [
    'adresse à corriger, rien n’y sera envoyé : {{addresses}}',
    'address to correct, nothing will be sent there: {{addresses}}',
  ],
  'gate.pdfWasMissing': ['le PDF manquait, il est prêt — réessayez', 'the PDF was missing and is now ready — retry'],
  'gate.pdfGone': ['le fichier n’est plus à sa place : refaites-le', 'the file is no longer there: make it again'],
  'gate.neverSent': ['pas encore envoyé', 'not sent yet'],
  'gate.notSent': [
    'le message n’était pas encore parti à la fermeture — réessayez',
    'the message had not left yet at the close — retry',
  ],
  'gate.mailClientOpenBare': [
    'le message est ouvert dans votre messagerie, sans le PDF',
    'the message is open in your mail client, without the PDF',
  ],

  'sheet.number': ['Numéro du compte-rendu', 'Report number'],
  'sheet.numberMissing': ['Donnez le numéro de ce compte-rendu.', 'Give this report’s number.'],
  'sheet.numberTaken': ['Le n°{{number}} est déjà pris', 'No. {{number}} is already taken'],
  'sheet.numberInFolder': [
    '« {{file}} » est dans le dossier du chantier. Le prochain numéro libre est le {{next}}.',
    '“{{file}}” is in the site’s folder. The next free number is {{next}}.',
  ],
  'sheet.numberPassed': [
    'Les comptes-rendus déjà diffusés vont plus loin. Le prochain numéro libre est le {{next}}.',
    'The reports already issued go further. The next free number is {{next}}.',
  ],
  'sheet.numberAfterFile': [
    'Ce compte-rendu prend le n°{{number}} : « {{file}} » est dans le dossier du chantier.',
    'This report takes no. {{number}}: “{{file}}” is in the site’s folder.',
  ],
  'sheet.takeNumber': ['Prendre le n°{{number}}', 'Take no. {{number}}'],
  'sheet.summary': ['Synthèse', 'Summary'],
  'sheet.decisions': ['Décisions', 'Decisions'],
  'sheet.newActions': ['Actions ouvertes en séance', 'Actions opened in the meeting'],
  'sheet.noDeadline': ['Sans date', 'No date'],
  'sheet.noDeadlineHint': [
    'L’action entre au registre sans échéance — elle ne sera ni en retard ni relancée sur une date.',
    'The action enters the register with no deadline — it will be neither late nor chased on a date.',
  ],
  'sheet.remove': ['Retirer', 'Remove'],
  'sheet.postponedApplied': [
    'Ces reports seront appliqués au registre à la diffusion.',
    'These postponements will be applied to the register on diffusion.',
  ],
  'sheet.namedAgain': ['Actions reprises en séance', 'Actions discussed again'],
  'sheet.unchanged': ['échéance inchangée ({{day}})', 'deadline unchanged ({{day}})'],
  'sheet.stays': [
    'reste {{day}}, échéance changée au registre depuis la réunion (en séance : {{heard}})',
    'stays {{day}}, deadline changed in the register since the meeting (in the meeting: {{heard}})',
  ],
  'sheet.closedSince': [
    'soldée depuis, et le registre la garde soldée (en séance : {{heard}})',
    'closed since, and it stays closed in the register (in the meeting: {{heard}})',
  ],
  'sheet.settled': [
    'Ce qui a été soldé en séance est à solder au registre avant la diffusion.',
    'Close in the register what was settled in the meeting before you issue the report.',
  ],
  'sheet.closings': ['À solder d’après les pièces du dossier :', 'The documents say these are done:'],
  'sheet.readOnly': [
    'Dans cet écran vous corrigez la synthèse, les décisions et les actions ouvertes. Les présences, ainsi que l’heure et le lieu de la prochaine réunion, ne s’y corrigent pas — et la fiche du chantier ne les change pas non plus. Si l’un d’eux est faux, ne diffusez pas ce brouillon.',
    'On this screen you correct the summary, the decisions and the open actions. Attendance, and the time and place of the next meeting, cannot be corrected here — and the site sheet does not change them either. If any of them is wrong, do not diffuse this draft.',
  ],
  'sheet.transcriptCut': ['La fin de la réunion n’a pas été lue', 'The end of the meeting was not read'],
  'sheet.transcriptCutDetail': [
    'La transcription est plus longue que ce que le modèle reçoit. Ce qui suit « {{words}} » manque à ce brouillon.',
    'The transcript is longer than what the model is given. What follows “{{words}}” is missing from this draft.',
  ],
  'sheet.unsigned': ['Ce compte-rendu n’est pas signé', 'This report is not signed'],
  'sheet.unsignedDetail': [
    'Votre nom ou celui de votre cabinet manque dans les Réglages. Une fois donné, il signe aussi ce brouillon.',
    'Your name or your firm’s is missing in Settings. Once given, it signs this draft too.',
  ],
  'sheet.giveNames': ['Donner les noms', 'Give the names'],
  'sheet.preview': ['Aperçu du compte-rendu', 'Preview of the report'],
  'toast.pdfSaved': ['PDF enregistré', 'PDF saved'],
  'toast.pdfFailed': ['PDF non généré', 'PDF not generated'],
  'toast.sent': ['Compte-rendu envoyé', 'Report sent'],
  'toast.sentDetail': ['{{recipients}} depuis {{from}} — PDF joint', '{{recipients}} from {{from}} — PDF attached'],
  'toast.sendFailed': ['Envoi impossible', 'Could not send'],
  'toast.notIssued': ['Compte-rendu non diffusé', 'Report not issued'],

  recipient_one: ['{{count}} destinataire', '{{count}} recipient'],
  recipient_other: ['{{count}} destinataires', '{{count}} recipients'],
})

// `store.…`: who gets it besides the stakeholders.
export const reportRecipients = texts({
  'recipient.client': ['Maîtrise d’ouvrage', 'Client'],
  'recipient.designer': ['Maîtrise d’œuvre', 'Designer'],
})
