import type { Locator, Page } from 'playwright-core'
import type { Treatment } from '../core/models/treatments.ts'
import { guideTexts } from '../locales/guides.ts'
import { type Language, type TextKey, type Translate, translator } from '../locales/text.ts'

/** Somebody who connects a model by clicks, and finds each button by what it says in their language. */
export class Connector {
  readonly page: Page
  readonly language: Language
  readonly t: Translate

  constructor(page: Page, language: Language) {
    this.page = page
    this.language = language
    this.t = translator(language)
  }

  /** `key` names a text without placeholders. */
  async press(key: TextKey, within: Page | Locator = this.page): Promise<void> {
    await within.getByRole('button', { name: this.t(key as 'common.ok'), exact: true }).click()
  }

  async sees(text: string): Promise<void> {
    await this.page.getByText(text).locator('visible=true').first().waitFor()
  }

  async toSettings(): Promise<void> {
    const rail = this.page.getByRole('navigation', { name: this.t('shell.rail.nav') })
    await rail.getByText(this.t('shell.rail.settings'), { exact: true }).click()
  }

  /** To the choice of a provider, whether or not a model is in service. */
  async toChoice(inService = false): Promise<void> {
    await this.toSettings()
    await this.press(inService ? 'settings.model.manage' : 'settings.model.connect')
    if (inService) await this.press('connect.manage.change')
    await this.sees(this.t('connect.openrouter.band'))
  }

  async openGuide(brand: string): Promise<void> {
    await this.press('connect.openGuide', this.page.getByRole('group', { name: brand, exact: true }))
  }

  /** `step` as the guides' texts name it: "mistral.key". */
  async openStep(step: string): Promise<void> {
    await this.page.getByRole('button', { name: guideTexts[this.language](`${step}.title`) }).click()
  }

  async paste(text: string): Promise<void> {
    await this.page.locator('.key-form > form input').first().fill(text)
  }

  async submit(): Promise<void> {
    await this.page.locator('.key-form [type=submit]').click()
  }

  treatment(treatment: Treatment): Locator {
    return this.page.locator(`#treatment-${treatment}`)
  }

  async edit(treatment: Treatment): Promise<void> {
    await this.press(`treatments.${treatment}.title`)
    await this.press('treatments.change')
  }
}
