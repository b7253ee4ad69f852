import type { WorkflowId } from '../worksheetRecords.ts'

type QuickQuestion = Exclude<WorkflowId, 'question'>

/** The quick questions of the dossier, in their order. The window words them by locales/quickQuestionTexts.ts. */
export const WORKFLOW_CHIPS: readonly { id: QuickQuestion; label: string; question: string }[] = [
  {
    id: 'delta',
    label: 'Ce qui a changé',
    question: 'Qu’est-ce qui a changé depuis le dernier compte-rendu ?',
  },
  {
    id: 'prepare',
    label: 'Préparer la réunion',
    question: 'Prépare l’ordre du jour de la prochaine réunion.',
  },
  {
    id: 'outstanding',
    label: 'Points en souffrance',
    question: 'Quels points traînent au registre ?',
  },
  {
    id: 'inconsistencies',
    label: 'Incohérences',
    question: 'Y a-t-il des incohérences entre les pièces du dossier et le registre ?',
  },
  {
    id: 'reminders',
    label: 'Relances',
    question: 'Rédige les relances à envoyer cette semaine.',
  },
  {
    id: 'compare',
    label: 'Comparer deux CR',
    question: 'Compare les deux derniers comptes-rendus de réunion.',
  },
]
