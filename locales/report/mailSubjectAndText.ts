import { texts } from '../pair.ts'

// The mail that sends a report, in the report's own language. Each text in French, then in English.
export const mailSubjectAndText = texts({
  'mail.subject': [
    '{{reference}} — Compte-rendu de la réunion de chantier n°{{number}} · {{site}}',
    '{{reference}} — Site meeting report no. {{number}} · {{site}}',
  ],
  'mail.body': [
    'Bonjour,\n\nVeuillez trouver ci-joint le compte-rendu de la réunion de chantier n°{{number}} du {{date}}.\n\nSynthèse : {{summary}}\n\nLe registre d’actions mis à jour figure dans le document.\n\nCordialement,\n{{signature}}\n{{firm}}',
    'Hello,\n\nPlease find attached the report of site meeting no. {{number}} of {{date}}.\n\nSummary: {{summary}}\n\nThe updated action register is in the document.\n\nKind regards,\n{{signature}}\n{{firm}}',
  ],
  'mail.attachHint': [
    '(Le PDF est enregistré dans le dossier du chantier, {{file}} — glissez-le dans ce message.)',
    '(The PDF is saved in the site folder, {{file}} — drag it into this message.)',
  ],
  'mail.coordinatorFallback': ['L’OPC', 'The coordinator'],
})
