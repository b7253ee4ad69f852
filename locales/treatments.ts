import { texts } from './pair.ts'

// Each text in French, then in English.
export const treatments = texts({})
