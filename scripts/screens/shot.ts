import type { Page } from 'playwright-core'
import type { Translate } from '../../locales/text.ts'

/** One picture of the page. */
export interface Shot {
  name: string
  /** What follows the page's address, such as "?terms=1". */
  address?: string
  /** What the user does to get there, in either language. */
  act?: (page: Page, t: Translate) => Promise<unknown>
}
