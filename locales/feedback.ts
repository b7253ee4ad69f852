import { texts } from './pair.ts'

// The form for writing to the maker, as `settings.…`. Each text in French, then in English.
export const feedback = texts({
  'feedback.title': ['Retours', 'Feedback'],
  'feedback.bug': ['Un problème', 'A problem'],
  'feedback.idea': ['Une idée', 'An idea'],
  'feedback.placeholder': [
    'Ce que vous faisiez, ce que vous attendiez, ce qui s’est passé.',
    'What you were doing, what you expected, what happened.',
  ],
  'feedback.attach': ['Joindre le fichier de diagnostic', 'Attach the diagnostic file'],
  'feedback.attachHint': [
    'Version, système, les cent derniers diagnostics (classe, code, endroit) — aucun contenu de chantier. Vous pouvez le lire avant d’écrire.',
    'Version, system, the last hundred diagnostics (class, code, place) — no project content. You can read it before writing.',
  ],
  'feedback.includeId': ['Inclure l’identifiant d’installation', 'Include the installation identifier'],
  'feedback.includeIdHint': [
    'Pour relier votre retour aux rapports d’erreur ; sinon, de ce côté, votre retour reste anonyme.',
    'To link your feedback to the error reports; otherwise, on that side, your feedback stays anonymous.',
  ],
  'feedback.mail': ['Ouvrir dans ma messagerie', 'Open in my mail client'],
  'feedback.graph': ['Envoyer depuis ma boîte Microsoft 365', 'Send from my Microsoft 365 mailbox'],
  'feedback.sending': ['Envoi…', 'Sending…'],
  'feedback.preview': ['Voir le fichier', 'View the file'],
  'feedback.mailHint': [
    'Votre messagerie s’ouvre avec le message ; le fichier de diagnostic est à joindre à la main — il est affiché à côté.',
    'Your mail client opens with the message; the diagnostic file is attached by hand — it is shown next to it.',
  ],
  'feedback.empty': ['Écrivez d’abord quelques lignes.', 'Write a few lines first.'],
  'feedback.sent': ['Envoyé depuis votre boîte', 'Sent from your mailbox'],
  'feedback.sentDetail': [
    'Accepté par Microsoft — il arrive dans la file des retours.',
    'Accepted by Microsoft — it lands in the feedback queue.',
  ],
  'feedback.failed': ['L’envoi n’a pas abouti', 'The send did not go through'],
})

// `main.…`: the mail that it becomes.
export const feedbackMail = texts({
  'feedback.bug': ['Problème', 'Problem'],
  'feedback.idea': ['Idée', 'Idea'],
  'feedback.installId': ['Identifiant d’installation : {{id}}', 'Installation identifier: {{id}}'],
  'feedback.retiredInstallId': [
    'Identifiant d’installation précédent (les mesures sont désactivées) : {{id}}',
    'Previous installation identifier (the measures are switched off): {{id}}',
  ],
  'feedback.attach': ['Fichier de diagnostic à joindre : {{path}}', 'Diagnostic file to attach: {{path}}'],
})
