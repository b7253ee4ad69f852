import { REDUCED } from '../views/dossier/dossierNavigation.ts'

/** The tutorial is longer than the window: what comes next is brought to the learner. As a `ref`, when it appears. */
export function bringIntoView(element: Element | null | undefined, block: ScrollLogicalPosition = 'nearest'): void {
  element?.scrollIntoView({ block, behavior: REDUCED() ? 'auto' : 'smooth' })
}
