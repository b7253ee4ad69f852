/*
 * Renders the status bar in native mode over a store seeded with one site, then reads the text and
 * the notices that result. Both tests replace the whole store state before rendering, so neither
 * depends on what ran earlier. They poll instead of asserting at once, since the text, the button
 * and the notice may come after the first render.
 */
import { expect, test, vi } from 'vitest'
import { bridge } from '../../store/bridge.ts'
import { defaultSettings, seedReal } from '../../store/initialState.ts'
import { type DeskState, getState, replaceState } from '../../store/state.ts'
import { render } from '../../testing/render.tsx'
import { StatusBar } from './StatusBar.tsx'

const PARC = { id: 'parc', code: 'PARC', name: 'Parc', dir: '/chantiers/Parc', createdAt: '2026-01-05' }

test.each<[string, Partial<DeskState>, string]>([
  ['open', {}, '0 pièce au dossierDossier · chantiers/Parc · surveillé'],
  ['whose folder is away', { folderLost: true }, '0 pièce au dossierDossier · chantiers/Parc · non surveillé'],
  ['of a newer version', { frozen: 'newer' }, 'Aucune pièce disponibleDossier · chantiers/Parc · non surveillé'],
])('the status bar tells what is known of a site %s', async (_, change, text) => {
  // The row's change is spread last, so that it wins over the seeded state.
  replaceState({ ...seedReal(PARC, defaultSettings()), catalog: [PARC], ...change })
  const { host } = render(<StatusBar native localFolder={null} />, { live: true })
  // `textContent` joins neighbouring spans without a space, hence "dossierDossier" in the expected
  // texts. Only the beginning is compared, which leaves the model, privacy and date parts free to
  // vary.
  await expect.poll(() => host.textContent.startsWith(text)).toBe(true)
})

test('a click on a folder that may not be opened says so', async () => {
  vi.spyOn(bridge(), 'openFile').mockRejectedValue(new Error('chemin_non_autorise'))
  replaceState({ ...seedReal(PARC, defaultSettings()), catalog: [PARC], folderLost: true })
  const { host } = render(<StatusBar native localFolder={null} />, { live: true })
  // Queried again on each poll, because the button may not be there yet when `render` returns.
  const folder = () => host.querySelector<HTMLElement>('.status-folder button')
  await expect.poll(folder).not.toBeNull()
  folder()!.click()
  await expect
    .poll(() => getState().toasts)
    .toMatchObject([{ detail: expect.stringContaining('Dossier inaccessible') }])
})
