/*
 * Turns the stored loss record into one warning dialog and removes the record once that dialog has
 * been answered. tellLosses reads it and picks the title, wordsFor builds the text, and lossesOf
 * words what a single site lost. The record has to stay in the database while the text is built,
 * because wordsFor reads its time of writing.
 */
import { messageOf } from '../../core/failureCodes.ts'
import type { Page } from '../../desktop/shell.ts'
import { base } from '../app/engine.ts'
import { logEntry } from '../app/log.ts'
import { shell } from '../app/runningShell.ts'
import { tm } from '../app/lookUpText.ts'
import type { ListName, Losses, SiteLosses } from './mendedSites.ts'

/** After a repair, tells once what is missing. It stands in the database until then, so that a crash keeps nothing quiet. */
export async function tellLosses(window: Page): Promise<void> {
  try {
    const losses = base().getDoc<Losses>('settings', 'losses')
    if (!losses) return
    await shell().desk.ask({
      kind: 'warning',
      parent: window,
      message: tm(losses.unnamed === 'all' ? 'main.repaired.emptyTitle' : 'main.repaired.title'),
      detail: `${wordsFor(losses)}\n\n${tm('main.repaired.copy', { archive: losses.archive })}`,
      buttons: [tm('main.repaired.ok')],
      defaultId: 0,
      cancelId: 0,
    })
    // Reached only after the awaited dialog has settled. If asking fails, the record stays and the
    // next call tells it again.
    base().delDoc('settings', 'losses')
  } catch (error) {
    logEntry('error', 'engine', `pertes non annoncées : ${messageOf(error)}`)
  }
}

function wordsFor({ unnamed, settings, secrets, issues, sites }: Losses): string {
  if (unnamed === 'all') return tm('main.repaired.empty')
  // Sites whose state was written after this time drop out of the list; one written at the very
  // same time stays in.
  const since = base().writtenAt('settings', 'losses')
  // The window may have had the open site whole, and stored it anew.
  const lines = sites
    .filter(({ id }) => base().writtenAt('state', id) <= since)
    .map((site) => `${site.name || tm('main.repaired.unnamed')} : ${lossesOf(site).join(', ')}`)
  if (settings) lines.push(tm('main.repaired.settings'))
  if (secrets) lines.push(tm('main.repaired.secrets'))
  if (issues) lines.push(tm('main.repaired.issues'))
  if (unnamed) lines.push(tm('main.repaired.unnamedRest'))
  // Happens when no flag is set and each listed site has since been stored anew.
  if (lines.length === 0) return tm('main.repaired.nothing')
  return [tm('main.repaired.missing'), ...lines.map((line) => `• ${line}`), '', tm('main.repaired.folder')].join('\n')
}

const COUNTED = {
  stakeholders: 'main.repaired.stakeholders',
  actions: 'main.repaired.actions',
  reports: 'main.repaired.reports',
  pieces: 'main.repaired.pieces',
  worksheets: 'main.repaired.worksheets',
} as const satisfies Partial<Record<ListName, string>>

function lossesOf({ records, document, entry }: SiteLosses): string[] {
  // The order of COUNTED is the order of the wording, and a list with a count of zero adds
  // nothing.
  const named = Object.entries(COUNTED).flatMap(([list, key]) => {
    const count = records[list as ListName]
    return count ? tm(key, { count }) : []
  })
  // Lists without a wording of their own are summed: losses of 2 and 1 in two such lists give one
  // entry with the count 3.
  const others = Object.entries(records).filter(([list]) => !(list in COUNTED))
  const count = others.reduce((sum, [, lost]) => sum + lost, 0)
  if (count > 0) named.push(tm('main.repaired.others', { count }))
  if (document) named.push(tm(document === 'gone' ? 'main.repaired.everything' : 'main.repaired.document'))
  if (entry === 'rebuilt') named.push(tm('main.repaired.entry'))
  return named
}
