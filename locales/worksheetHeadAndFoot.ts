import { texts } from './pair.ts'

// What the screen shows around a worksheet, as `dossier.…`: its head and its foot, the pieces cited beside it, and the
// reading before it is there. The worksheet itself is worded in core/wording/worksheets.ts. Each text in French, then
// in English.
export const worksheetHeadAndFoot = texts({
  'table.aria': ['La table', 'The table'],
  'table.readingTitle': ['Quillbeam lit le dossier', 'Quillbeam is reading the dossier'],
  'table.readingMore_one': ['… et {{count}} autre pièce', '… and {{count}} other document'],
  'table.readingMore_other': ['… et {{count}} autres pièces', '… and {{count}} other documents'],
  'table.readingUnderstanding': ['Compréhension de la question', 'Understanding the question'],
  'table.readingWriting': ['Rédaction de la feuille', 'Writing the worksheet'],
  'worksheet.eyebrow': ['Feuille de travail {{ref}} · {{date}} {{time}}', 'Worksheet {{ref}} · {{date}} {{time}}'],
  'worksheet.scheduled': ['planifiée', 'scheduled'],
  'worksheet.notAReport': ['Ne vaut pas compte-rendu', 'Not a report'],
  'worksheet.questionLine': [
    'Question : « {{question}} » · {{read}} · {{cited}}',
    'Question: “{{question}}” · {{read}} · {{cited}}',
  ],
  'worksheet.read_one': ['{{count}} pièce lue', '{{count}} document read'],
  'worksheet.read_other': ['{{count}} pièces lues', '{{count}} documents read'],
  'worksheet.cited_one': ['{{count}} citée', '{{count}} cited'],
  'worksheet.cited_other': ['{{count}} citées', '{{count}} cited'],
  'worksheet.proposals': ['Propositions à valider', 'Proposals to validate'],
  'worksheet.pending_one': ['{{count}} en attente', '{{count}} pending'],
  'worksheet.pending_other': ['{{count}} en attente', '{{count}} pending'],
  'worksheet.allHandled': ['tout est traité', 'all handled'],
  'worksheet.footer': [
    'Rédigée par Quillbeam{{model}} à partir des pièces du dossier. Chaque affirmation renvoie à sa pièce ; rien n’est modifié ni envoyé sans votre validation.',
    'Written by Quillbeam{{model}} from the dossier’s documents. Every statement points to its document; nothing is changed or sent without your validation.',
  ],
  'worksheet.archived': ['Classée au dossier', 'Filed in the dossier'],
  'worksheet.archiveFailed': ['Classement impossible.', 'Could not file it.'],
  'worksheet.archive': ['Classer au dossier', 'File in the dossier'],
  'worksheet.citedPiece': ['Pièce citée {{n}}', 'Cited document {{n}}'],
  'worksheet.citedPieceRef': ['Pièce citée {{n}} — {{ref}}', 'Cited document {{n}} — {{ref}}'],
  'worksheet.firstVersion': ['première version — sans modèle', 'first version — without a model'],
  'worksheet.connectModel': ['Connecter un modèle', 'Connect a model'],
  'worksheet.review': ['Faire rédiger cette feuille par mon modèle', 'Have my model write this sheet'],
  'worksheet.reviewHint': [
    'La nouvelle version utilisera le dossier tel qu’il est aujourd’hui.',
    'The new version will use the dossier as it stands today.',
  ],

  'citations.title': ['Pièces citées', 'Cited documents'],
  'citations.none': ['Cette feuille ne cite aucune pièce.', 'This worksheet cites no document.'],
  'citations.linkedRegister': ['Registre lié', 'Linked register'],
  'citations.inRegister': ['Au registre', 'In the register'],
  'citations.noAction': [
    'Cette pièce ne mentionne aucune action du registre.',
    'This document mentions no register action.',
  ],
  'citations.noneLate': ['Aucune action en retard.', 'No late action.'],
  'citations.dueThisWeek': ['Sous 7 jours', 'Due within 7 days'],
  'citations.noneThisWeek': ['Aucune échéance sous 7 jours.', 'No deadline within 7 days.'],
})
