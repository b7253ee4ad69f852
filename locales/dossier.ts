import { texts } from './text.ts'

// Each text in French, then in English.
export const dossier = texts({
  'ask.workflowLabel.delta': ['Ce qui a changé', 'What changed'],
  'ask.workflowLabel.prepare': ['Préparer la réunion', 'Prepare the meeting'],
  'ask.workflowLabel.outstanding': ['Points en souffrance', 'Outstanding points'],
  'ask.workflowLabel.inconsistencies': ['Incohérences', 'Inconsistencies'],
  'ask.workflowLabel.reminders': ['Relances', 'Reminders'],
  'ask.workflowLabel.compare': ['Comparer deux CR', 'Compare two reports'],
  'ask.workflowQuestion.delta': [
    'Qu’est-ce qui a changé depuis le dernier compte-rendu ?',
    'What has changed since the last report?',
  ],
  'ask.workflowQuestion.prepare': [
    'Prépare l’ordre du jour de la prochaine réunion.',
    'Draft the agenda for the next meeting.',
  ],
  'ask.workflowQuestion.outstanding': [
    'Quels points traînent au registre ?',
    'Which points are dragging in the register?',
  ],
  'ask.workflowQuestion.inconsistencies': [
    'Y a-t-il des incohérences entre les pièces du dossier et le registre ?',
    'Are there discrepancies between the documents and the register?',
  ],
  'ask.workflowQuestion.reminders': [
    'Rédige les relances à envoyer cette semaine.',
    'Draft the reminders to send this week.',
  ],
  'ask.workflowQuestion.compare': [
    'Compare les deux derniers comptes-rendus de réunion.',
    'Compare the last two site meeting reports.',
  ],
})
