import { texts } from './pair.ts'

// A worksheet's proposals to the register, and the reminders that it proposes to send, as `dossier.…`. A reminder's
// letter is worded in core/wording/reminders.ts. Each text in French, then in English.
export const proposals = texts({
  'proposal.postponeTo': ['à reporter au', 'to postpone to'],
  'proposal.insteadOf': ['au lieu du {{date}}', 'instead of {{date}}'],
  'proposal.toClose': ['à solder', 'to close'],
  'proposal.newAction': ['Nouvelle action', 'New action'],
  'proposal.due': ['échéance', 'due'],
  'proposal.to': ['À', 'To'],
  'proposal.archiveSheet': [
    '« {{title}} » — classer cette feuille au dossier comme note.',
    '“{{title}}” — file this worksheet in the dossier as a note.',
  ],
  'proposal.registerUpdated': ['Registre mis à jour', 'Register updated'],
  'proposal.registerUnchanged': ['Registre inchangé', 'Register unchanged'],
  'proposal.refused.action_soldee': ['Cette action est déjà soldée.', 'This action is already closed.'],
  'proposal.refused.action_unknown': [
    'Cette action n’est plus au registre.',
    'This action is no longer in the register.',
  ],
  'proposal.refused.action_existante': [
    'Cette action est déjà au registre.',
    'This action is already in the register.',
  ],
  'proposal.refused.echeance_inchangee': ['L’action a déjà cette échéance.', 'The action already has this deadline.'],
  'proposal.refused.letter': [
    'Toutes les actions de cette relance sont soldées ou ne sont plus au registre.',
    'Every action of this reminder has been closed or has left the register.',
  ],
  'proposal.left.sent': [
    'Une relance pour {{refs}} est partie aujourd’hui à {{time}}.',
    'A reminder about {{refs}} left today at {{time}}.',
  ],
  'proposal.left.sending': [
    'Une relance pour {{refs}} est en cours d’envoi depuis {{time}}.',
    'A reminder about {{refs}} has been on its way since {{time}}.',
  ],
  'proposal.left.handed-over': [
    'Une relance pour {{refs}} a été remise à votre messagerie aujourd’hui à {{time}}.',
    'A reminder about {{refs}} was handed to your mail client today at {{time}}.',
  ],
  'proposal.left.perhaps-sent': [
    'Une relance pour {{refs}} est peut-être partie aujourd’hui à {{time}} : vérifiez vos Éléments envoyés.',
    'A reminder about {{refs}} may have left today at {{time}}: check your Sent Items.',
  ],
  'proposal.leftBefore.sent': [
    'Une relance pour {{refs}} est partie le {{day}}.',
    'A reminder about {{refs}} left on {{day}}.',
  ],
  'proposal.leftBefore.sending': [
    'Une relance pour {{refs}} est en cours d’envoi depuis le {{day}}.',
    'A reminder about {{refs}} has been on its way since {{day}}.',
  ],
  'proposal.leftBefore.handed-over': [
    'Une relance pour {{refs}} a été remise à votre messagerie le {{day}}.',
    'A reminder about {{refs}} was handed to your mail client on {{day}}.',
  ],
  'proposal.leftBefore.perhaps-sent': [
    'Une relance pour {{refs}} est peut-être partie le {{day}} : vérifiez vos Éléments envoyés.',
    'A reminder about {{refs}} may have left on {{day}}: check your Sent Items.',
  ],
  'proposal.again': ['Relancer une seconde fois aujourd’hui ?', 'Send a second reminder today?'],
  'proposal.moved': [
    'Le registre a changé depuis ce brouillon : {{refs}}. Relisez-le.',
    'The register has changed since this draft: {{refs}}. Review it.',
  ],
  'proposal.asDrafted': ['Envoyer ce brouillon tel quel ?', 'Send this draft as it stands?'],
  'proposal.overtaken': ['Valider cette proposition quand même ?', 'Validate this proposal all the same?'],
  'proposal.reminderSent': ['Relance envoyée', 'Reminder sent'],
  'proposal.sending': ['Envoi en cours', 'Sending'],
  'proposal.draftOpened': ['Brouillon ouvert', 'Draft opened'],
  'proposal.viaOutlook': ['via Outlook', 'via Outlook'],
  'proposal.fromMailbox': ['depuis {{email}}', 'from {{email}}'],
  'proposal.viaMailClient': ['via votre messagerie', 'via your mail client'],
  'proposal.send': ['Envoyer', 'Send'],
  'proposal.sendFromMailbox': ['Envoyer depuis ma boîte', 'Send from my mailbox'],
  'proposal.openInMailClient': ['Ouvrir dans ma messagerie', 'Open in my mail client'],
  'proposal.toAddress': ['à {{address}} · {{channel}}', 'to {{address}} · {{channel}}'],
  'proposal.addressMissing': [
    'adresse à renseigner (Registre → Intervenants)',
    'address to fill in (Register → Stakeholders)',
  ],
  'proposal.unsigned': ['Votre nom n’est pas encore renseigné', 'Your name has not been given yet'],
  'proposal.foldDraft': ['Replier le brouillon', 'Fold the draft'],
  'proposal.editDraft': ['Relire et modifier', 'Review and edit'],
  'proposal.subject': ['Objet', 'Subject'],
  'proposal.message': ['Message', 'Message'],
  'proposal.messageHandedOver': ['Message remis à votre messagerie', 'Message handed to your mail client'],
  'proposal.messageSending': ['Message en cours d’envoi', 'Message being sent'],
  'proposal.messageSent': ['Message envoyé', 'Message sent'],
  'proposal.subjectLine': ['Objet : {{subject}}', 'Subject: {{subject}}'],
  'proposal.ignore': ['Ignorer', 'Ignore'],
  'proposal.validate': ['Valider', 'Validate'],
})

// `store.…`: what became of a proposal.
export const proposalResults = texts({
  'proposal.postponed': [
    '{{ref}} reportée au {{date}} — reportée ×{{n}}',
    '{{ref}} postponed to {{date}} — postponed ×{{n}}',
  ],
  'proposal.dated': ['{{ref}} : échéance au {{date}}', '{{ref}}: due {{date}}'],
  'proposal.meetingSince': [
    'Le CR n°{{number}} a donné le {{date}} à {{ref}}.',
    'Report no. {{number}} gave {{ref}} until {{date}}.',
  ],
  'proposal.movedSince': [
    'Depuis cette feuille, {{ref}} est passée au {{date}} ({{reason}}).',
    'Since this worksheet, {{ref}} was moved to {{date}} ({{reason}}).',
  ],
  'proposal.openAgain': [
    'Selon {{name}}, {{ref}} est de nouveau à faire.',
    'According to {{name}}, {{ref}} is to be done again.',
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
  'reminder.mailClientRefused': [
    'Votre messagerie ne s’est pas ouverte — la relance reste à envoyer.',
    'Your mail client did not open — the reminder still has to be sent.',
  ],
})

// `labels.…`: its kind.
export const proposalKinds = texts({
  'proposal.postpone': ['Reporter', 'Postpone'],
  'proposal.close': ['Solder', 'Close'],
  'proposal.create': ['Créer', 'Create'],
  'proposal.reminder': ['Relance', 'Reminder'],
  'proposal.archive': ['Classer', 'File'],
})
