import { beforeEach, expect, test } from 'vitest'
import { followLanguage } from '../interfaceLanguage.ts'
import { seed } from '../initialState.ts'
import { updateSite } from './updateSiteSheet.ts'
import { type DeskState, getState, replaceState } from '../state.ts'

function open(parts: Partial<DeskState> = {}): void {
  replaceState({ ...seed(), mode: 'real', ready: true, ...parts })
}

beforeEach(() => {
  followLanguage('fr')
  open()
})

test('the site sheet keeps its name and its code where they may not go', () => {
  const { site } = getState()
  expect(updateSite({ code: 'é-1b' }).code).toBe(site.code)
  open({ reports: [], site: { ...site, clientEmail: 'a@b.example', designerEmail: 'c@d.example' } })
  expect(updateSite({ code: 'é-1b-xyz', name: ' ', commune: ' ', clientEmail: ' ' })).toEqual({
    ...site,
    code: 'E1BX',
    commune: '',
    designerEmail: 'c@d.example',
  })
  expect(getState().catalog[0]).toMatchObject({ code: 'E1BX', name: site.name })
  expect(updateSite({ code: '…' }).code).toBe('E1BX')
  open({ mode: 'demo' })
  expect(updateSite({ name: 'Autre' })).toEqual(site)
})
