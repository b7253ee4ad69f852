import { texts } from './pair.ts'

// What the store says of the site as a whole. Each text in French, then in English.
export const store = texts({
  defaultFirmName: ['Mon cabinet', 'My firm'],
  defaultCoordinatorName: ['Votre nom (Réglages)', 'Your name (Settings)'],
  theCoordinator: ['l’OPC', 'the coordinator'],
  firm: ['Cabinet', 'Firm'],
})
