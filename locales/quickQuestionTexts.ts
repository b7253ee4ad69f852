import { texts } from './pair.ts'

// The field for a question to the dossier, the quick questions under it, and what each of them asks, as `dossier.…`.
// Each text in French, then in English.
export const quickQuestionTexts = texts({
  'ask.label': ['Demander au dossier', 'Ask the dossier'],
  'ask.placeholder': [
    'Demander au dossier — une référence du registre, un lot, une date, une question…',
    'Ask the dossier — a register reference, a trade, a date, a question…',
  ],
  'ask.placeholderDemo': [
    'Demander au dossier — « quand est livrée la cage C ? », « A-098 »…',
    'Ask the dossier — “when is stairwell C delivered?”, “A-098”…',
  ],
  'ask.submit': ['Demander', 'Ask'],
  'ask.chips': ['Feuilles types', 'Standard worksheets'],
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

  'worksheet.askAbout': ['Que dit le dossier sur {{ref}} ?', 'What does the dossier say about {{ref}}?'],
})
