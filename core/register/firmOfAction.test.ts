import { expect, test } from 'vitest'
import { aStakeholder } from '../worksheets/testSite.ts'
import { readerOfAction, unreachableFirms } from './firmOfAction.ts'
import { addressOf } from './sitePeople.ts'
import { fromWorkbook, known, site, wrote } from './testPeople.ts'

test('a letter goes to the person of the action’s trade, else to the first, and only where the user wants it', () => {
  const [plumber, engineer] = [
    aStakeholder('PLB', {
      id: 'plumber',
      company: 'Thermique du Val',
      contact: 'Marc Roux',
      email: 'marc@val.example',
    }),
    aStakeholder('CVC', { id: 'engineer', company: 'Thermique du Val', email: 'lea@val.example' }),
  ] as const
  const reader = (tradeCode: string, owner = 'Thermique du Val', stakeholderId = 'plumber') =>
    readerOfAction([plumber, engineer], { stakeholderId, tradeCode, owner })?.id
  expect([reader('PLB'), reader('CVC'), reader('TCE')]).toEqual(['plumber', 'engineer', 'plumber'])
  expect([reader('CVC', 'Marc Roux'), reader('TCE', 'Léa', 'engineer')]).toEqual(['plumber', 'engineer'])

  const { site: sheet } = site([])
  const { receives: _, ...untaken } = plumber
  expect(addressOf(sheet, plumber)).toBe('marc@val.example')
  expect(addressOf(sheet, untaken)).toBe('')
  expect(addressOf(sheet, { ...plumber, email: 'ne-pas-repondre@val.example' })).toBe('')
  expect(addressOf(sheet, { ...plumber, receives: 'reports' })).toBe('')
  expect(addressOf(sheet, fromWorkbook('TCE', 'Ville de Sarzac'))).toBe('mairie@sarzac.example')
  for (const called of ['MOA', 'Client', 'Sarzac', 'Mairie']) {
    expect(addressOf(sheet, fromWorkbook('TCE', called))).toBe('mairie@sarzac.example')
  }
  expect(addressOf(sheet, fromWorkbook('MACON', 'Sarzac'))).toBe('')
})

test('who has to act and cannot be reached is named once, a firm that the meeting brings too', () => {
  const people = site(known, wrote)
  const asked = [
    'Menuiserie Le Goff',
    'Rozec Gros Œuvre',
    'Jeanne',
    'Tous',
    'Mercer Interiors',
    'Mercer Interiors',
    'MOA',
  ]
  const actions = asked.map((owner) => ({ owner, tradeCode: 'TCE' }))
  expect(unreachableFirms(people, actions)).toEqual(['Menuiserie Le Goff', 'Mercer Interiors'])
})
