import { createRoot } from 'react-dom/client'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { bridge } from '../../store/bridge.ts'
import { defaultSettings, seedReal } from '../../store/seeds.ts'
import { type DeskState, getState, replaceState } from '../../store/state.ts'
import { StatusBar } from './StatusBar.tsx'

const PARC = { id: 'parc', code: 'PARC', name: 'Parc', dir: '/chantiers/Parc', createdAt: '2026-01-05' }

test.each<[string, Partial<DeskState>, string]>([
  ['open', {}, '0 pièce au dossierDossier · chantiers/Parc · surveillé'],
  ['whose folder is away', { folderLost: true }, '0 pièce au dossierDossier · chantiers/Parc · non surveillé'],
  ['of a newer version', { frozen: 'newer' }, 'Aucune pièce disponibleDossier · chantiers/Parc · non surveillé'],
])('the status bar tells what is known of a site %s', (_, change, text) => {
  replaceState({ ...seedReal(PARC, defaultSettings()), catalog: [PARC], ...change })
  const drawn = document.createElement('div')
  flushSync(() => createRoot(drawn).render(<StatusBar native localFolder={null} />))
  expect(drawn.textContent.startsWith(text)).toBe(true)
})

test('a click on a folder that may not be opened says so', async () => {
  vi.spyOn(bridge(), 'openFile').mockRejectedValue(new Error('chemin_non_autorise'))
  replaceState({ ...seedReal(PARC, defaultSettings()), catalog: [PARC], folderLost: true })
  const drawn = document.createElement('div')
  flushSync(() => createRoot(drawn).render(<StatusBar native localFolder={null} />))
  drawn.querySelector<HTMLElement>('.status-folder button')!.click()
  await expect
    .poll(() => getState().toasts)
    .toMatchObject([{ detail: expect.stringContaining('Dossier inaccessible') }])
})
