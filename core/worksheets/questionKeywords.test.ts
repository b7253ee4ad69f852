import { expect, test } from 'vitest'
import { resolveWorkflow } from './questionKeywords.ts'
import { WORKFLOW_CHIPS } from './quickQuestions.ts'

test.each([
  ...WORKFLOW_CHIPS.map((chip) => [chip.question, chip.id]),
  ['What changed since the last report?', 'delta'],
  ['Compare les relances', 'compare'],
  ['A-012 est-il en retard ?', 'outstanding'],
  ['Did they draft the   email?', 'reminders'],
  ['Send me the checklist', 'question'],
  ['emails du lot CVC', 'question'],
  ['Où en est le plateau ? Et les châssis ?', 'question'],
  ["What's new", 'question'],

  // Who asks for a day, a sum or a place wants no list.
  ['Quand arrive la grue ?', 'question'],
  ['La grue arrive quand ?', 'question'],
  ['Depuis quand la grue est-elle bloquée ?', 'question'],
  ['Peux-tu me dire quand le devis a été envoyé ?', 'question'],
  ['Combien de jours de retard a la toiture ?', 'question'],
  ['Quel est le montant des pénalités de retard ?', 'question'],
  ['Où sont stockées les nouvelles fenêtres ?', 'question'],
  ['When will the open defects be mended?', 'question'],
  ['How much does a late day cost?', 'question'],
  ['What is the price of the new lift?', 'question'],
  // Nor who asks what one firm has to do, and until when.
  ['Que doit faire Rozec cette semaine ?', 'question'],
  ['Qu’est-ce que Rozec doit encore faire, avec le retard qu’il a ?', 'question'],
  ['What does Rozec have to do this week?', 'question'],
  ['Qui doit faire quoi cette semaine ?', 'delta'],
  ['Qu’est-ce qu’on doit faire cette semaine ?', 'delta'],
  ['What do we have to do this week?', 'delta'],
  ['Écris à Rozec ce qu’il doit faire cette semaine', 'reminders'],
  // Unless the register or the agenda says it,
  ["Combien d'actions sont en retard ?", 'outstanding'],
  ['Combien y a-t-il de réserves ouvertes ?', 'outstanding'],
  ['How many defects are still open?', 'outstanding'],
  ['How many open defects are there?', 'outstanding'],
  ['Où ça bloque ?', 'outstanding'],
  ['Where are we stuck?', 'outstanding'],
  ['Combien de relances faut-il envoyer ?', 'reminders'],
  ['How many new documents are there?', 'delta'],
  ['Quand a lieu la prochaine réunion ?', 'prepare'],
  // or something else is asked for first.
  ['Qui est en retard, et de combien ?', 'outstanding'],
  ['Écris à Rozec pour savoir quand la grue arrive', 'reminders'],
  ['What changed when I was away?', 'delta'],
  ['Outstanding points', 'outstanding'],
])('"%s" is answered by the worksheet "%s"', (question, workflow) => {
  expect(resolveWorkflow(question)).toBe(workflow)
})
