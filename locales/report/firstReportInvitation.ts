import { texts } from '../pair.ts'

// The invitation to tell how it went, after the first issued report. Each text in French, then in English.
export const firstReportInvitation = texts({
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
