import type { TextKey } from './text.ts'

/**
 * Words that earlier versions wrote into sites' documents, by the key of the text that replaced them. A text that is known
 * again later leaves its old words here when it is reworded.
 */
export const former: Partial<Record<TextKey, readonly string[]>> = {}
