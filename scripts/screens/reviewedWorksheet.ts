/*
 * Brings the application to a reviewed worksheet on a scripted model, ready to be pictured. A
 * local provider is started and connected, the page is reloaded, and a question is typed as a user
 * would type it. The script alters the answer to a single kind of call and leaves the others to
 * the shared scripted model. The function returns once the review shows as done, and the
 * application's page stays on that state for the caller.
 */
import type { Translate } from '../../locales/text.ts'
import type { Application } from '../../scenarios/scenarioApplication.ts'
import { connectAndActivate, Providers } from '../../scenarios/startConnected.ts'
import { materialOf, nameOf, scriptedModel } from '../../scenarios/scriptedModel.ts'
import { asAnswer } from '../../main/analyses/worksheets/worksheetSchema.ts'

/** A worksheet of the open site that a model has reviewed, with one claim that its piece does not bear out. */
export async function reviewedWorksheet(app: Application, t: Translate): Promise<void> {
  const providers = await Providers.start()
  providers.script = (call) => {
    if (nameOf(call) !== 'FeuilleDeTravail') return scriptedModel(call)
    const { draft } = materialOf(call)
    const invented = {
      strong: 'Le maître d’ouvrage a accepté par écrit ce nouveau délai, et renonce à toute pénalité de retard',
    }
    draft.sections[0].blocks.push({ kind: 'p', inline: [invented, { cite: 9 }] })
    // The block above cites 9, so a citation must carry that number. It borrows the first one's
    // details but has the invented sentence as its excerpt.
    const citations = [...draft.citations, { ...draft.citations[0], n: 9, excerpts: [invented.strong] }]
    return asAnswer({ ...draft, citations })
  }
  try {
    await connectAndActivate(app, providers, 'ollama', ['worksheet'])
    await app.page.reload()
    await app.page.getByLabel(t('dossier.ask.label')).fill('Quand sont livrées les menuiseries ?')
    await app.page.keyboard.press('Enter')
    // A worksheet that is still arriving does not count, even if a finished review is found in it.
    await app.page.locator('.worksheet:not(.arriving) .review.done').waitFor()
  } finally {
    providers.stop()
  }
}
