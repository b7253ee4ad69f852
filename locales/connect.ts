/*
 * Merges four groups of texts; where keys repeat, the later group wins.
 */
import { activation } from './connect/activation.ts'
import { guide } from './connect/guide.ts'
import { openrouter } from './connect/openrouter.ts'
import { page } from './connect/page.ts'

export const connect = { ...page, ...guide, ...activation, ...openrouter }
