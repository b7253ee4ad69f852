import { texts } from './text.ts'

// Each text in French, then in English.
export const register = texts({
  'stats.open': ['Ouvertes', 'Open'],
  'stats.late': ['En retard', 'Late'],
  'stats.postponed': ['Reportées ≥ 2', 'Postponed ≥ 2'],
  'stats.closed': ['Soldées', 'Closed'],
})
