// Titles that say how far the lines below them are: "En cours", "Terminé (12)".

import { isAnswer, isBare, plainHeading } from './columnHeadings.ts'
import { isOfDoneLines, saysFinished } from './doneWords.ts'
import { LINES } from './namesInTitles.ts'

/** "En cours", "Open items", "Points traités" */
export function isState(title: string): boolean {
  const state = stateIn(title)
  // "À nettoyer" and "Reste à peindre" are defects.
  return (
    (isAnswer(state) && !/^(?:reste )?a (?!faire|lever|venir)/.test(state)) ||
    /^(?:open|ouverte?s?|en suspens|on hold)$/.test(state) ||
    isTitleOfDone(title)
  )
}

/** "Terminé (12)", "Points traités", "Soldé depuis la réunion 12", but not "Vérifier que les joints sont terminés" */
export function isTitleOfDone(title: string): boolean {
  const state = stateIn(title)
  // "Solde" is what is left, and "Réalisé le 14/12" tells when the visit was.
  const word = /^\P{L}*(\p{L}+ée?)(?= depuis |\P{L}*$)/iu.exec(title)?.[1]
  return (isOfDoneLines(state) && isBare(state)) || (word !== undefined && saysFinished(word))
}

/** What a title says of its lines, without what they are, how many, and since when: "Actions en cours", "Fait le 12/12" */
function stateIn(title: string): string {
  return plainHeading(title)
    .replace(/ (?:(?:le|au|on) \d|depuis\b|since\b).*$/, '')
    .replace(/^[^a-z]+|[^a-z]+$/g, '')
    .replace(new RegExp(`^${LINES} | (?:actions?|items?|points?|out)$`, 'g'), '')
}
