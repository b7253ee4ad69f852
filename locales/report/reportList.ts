import { texts } from '../pair.ts'

// The meeting reports. Each text in French, then in English.
export const reportList = texts({
  recipient_one: ['{{count}} destinataire', '{{count}} recipient'],
  recipient_other: ['{{count}} destinataires', '{{count}} recipients'],

  'list.eyebrow': ['{{code}} — documents diffusés', '{{code}} — issued documents'],
  'list.title': ['Comptes-rendus', 'Reports'],
  'list.resume': ['Reprendre le compte-rendu en cours', 'Resume the report in progress'],
  'list.new': ['Nouveau compte-rendu', 'New report'],
  'list.intro': [
    'Un document diffusé ne change plus : son empreinte SHA-256 reste vraie. Le registre, lui, continue de vivre.',
    'An issued document no longer changes: its SHA-256 fingerprint stays true. The register, for its part, keeps living.',
  ],
  'list.empty': [
    'Aucun compte-rendu diffusé depuis Quillbeam. Le premier vient d’une réunion — enregistrée ici, ou depuis un enregistrement ou une transcription : « Nouveau compte-rendu ».',
    'No report issued from Quillbeam yet. The first one comes from a meeting — recorded here, or from a recording or a transcript: “New report”.',
  ],
  'list.issuedRecipients': ['diffusé · {{count}} dest.', 'issued · {{count}} recip.'],
  'list.unsent': ['diffusé · non envoyé', 'issued · not sent'],
  'list.perhapsSent': ['diffusé · peut-être envoyé', 'issued · perhaps sent'],
  'list.send': ['Envoyer ce compte-rendu…', 'Send this report…'],
  'list.notNow': ['Un autre compte-rendu est en cours', 'Another report is in progress'],
  'list.notNowDetail': ['Terminez-le, puis envoyez celui-ci.', 'Finish it, then send this one.'],
  'list.savePdf': ['Enregistrer en PDF', 'Save as PDF'],
  'list.openHint': ['Ouvrez un compte-rendu pour le lire.', 'Open a report to read it.'],

  'invite.eyebrow': ['Votre premier compte-rendu diffusé', 'Your first issued report'],
  'invite.title': ['Dites-moi ce qui a marché, et ce qui a bloqué.', 'Tell me what worked, and what got in the way.'],
  'invite.body': [
    'Vingt minutes, c’est moi qui appelle. Un seul échange au sujet de votre essai — ni newsletter, ni alerte de sécurité. Votre adresse et l’échange sont supprimés sous 90 jours, ou dès que vous le demandez.',
    'Twenty minutes, I call you. A single exchange about your trial — no newsletter, no security alerts. Your address and the exchange are deleted within 90 days, or as soon as you ask.',
  ],
  'invite.cta': ['Préparer mon email', 'Prepare my email'],
  'invite.no': ['Non merci', 'No thanks'],
  'invite.hint': [
    'Votre messagerie s’ouvrira ; c’est vous qui envoyez le message, à {{address}}.',
    'Your mail client will open; you send the message, to {{address}}.',
  ],
  'invite.subject': ['Quillbeam — mon premier compte-rendu', 'Quillbeam — my first report'],
  'invite.bodyMail': [
    'Bonjour,\n\nJe viens de diffuser mon premier compte-rendu avec Quillbeam. Vous pouvez m’appeler une fois, la semaine prochaine, pour que je vous dise ce qui a marché et ce qui a bloqué.\n',
    'Hello,\n\nI have just issued my first report with Quillbeam. You may call me once, next week, so I can tell you what worked and what got in the way.\n',
  ],
  'invite.mailFailed': ['Messagerie non ouverte', 'Mail client did not open'],
  'invite.mailFailedDetail': [
    'Écrivez-nous directement à {{address}} ; l’invitation reste ici.',
    'Write to us directly at {{address}}; the invitation stays here.',
  ],
})
