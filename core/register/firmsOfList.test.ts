import { expect, test } from 'vitest'
import { aStakeholder, anAction } from '../worksheets/testSite.ts'
import { firmsOfList } from './firmsOfList.ts'
import { fromWorkbook, site } from './testPeople.ts'

test.each([
  [
    'full names before short ones',
    ['Kervella', 'KERVELLA SAS', 'Kervella menuiserie', 'menuisier'],
    ['Kervella menuiserie', 'Kervella menuiserie', 'Kervella menuiserie', 'Kervella menuiserie'],
  ],
  ['cousins', ['Hamon', 'Hamon Peinture', 'Hamon Plomberie'], [null, 'Hamon Peinture', 'Hamon Plomberie']],
  // Nobody knows which of them the site's Salaun is.
  ['cousins of a known firm', ['Salaun', 'Salaun Élec', 'Salaun Façades'], ['Salaun', 'Salaun Élec', 'Salaun Façades']],
  ['nobody', ['À affecter', 'TBC'], [null, null]],
  ['two at once', ['Roussel et Petit', 'Roussel', 'Petit SARL'], [null, 'Roussel', 'Petit SARL']],
  ['partners', ['Roussel et Petit', 'Roussel'], ['Roussel et Petit', 'Roussel et Petit']],
  ['roles', ['Bricklayer', 'Main contractor'], ['Bricklayer', 'Main contractor']],
  ['a trade in two forms', ['Cleaners', 'Cleaning', 'Clean Air Ltd'], ['Cleaners', 'Cleaners', 'Clean Air Ltd']],
  [
    'cells of two lines',
    ['LOT 1 – MAÇONNERIE\nPayre & Fils', 'Payre\n06 11 22 33 44', 'Roussel\nPetit', 'Roussel', 'Petit'],
    ['Payre & Fils', 'Payre & Fils', null, 'Roussel', 'Petit'],
  ],
  ['a firm of little words', ['Le Du', 'Du Bois'], ['Le Du', 'Du Bois']],
])('a list tells its firms apart over all its lines: %s', (_, owners, firms) => {
  const lines = owners.map((owner) => ({ owner, tradeCode: 'TCE' }))
  const firmOf = firmsOfList(site([fromWorkbook('TCE', 'Salaun')]), lines)
  expect(lines.map((line) => firmOf(line)?.company ?? null)).toEqual(firms)
})

test('lots of one trade are two firms, and each is known by its trade’s whole name', () => {
  const lines = ['CFO', 'CFA', 'MEXT', 'MINT', 'Menuiserie Salaun'].map((owner) => ({ owner, tradeCode: 'TCE' }))
  const firmOf = firmsOfList(site([fromWorkbook('MINT', 'Salaun')]), lines)
  expect(lines.map((line) => firmOf(line)?.company)).toEqual(['CFO', 'CFA', 'MEXT', 'Salaun', 'Salaun'])
})

test.each([
  // entered as                                                 the register has   listed as             firm
  [{ company: 'Salaun' }, '', 'Salaun (peintre)', 'Salaun'],
  [{ company: 'SARL Salaun' }, 'SALAUN', 'Peinture Salaun', 'SARL Salaun'],
  [{ company: 'Salaun', tradeCode: 'PEI' }, 'Salaun Peinture', 'Salaun (peintre)', 'Salaun'],
  [{ company: 'Salaun', tradeCode: 'TERRAS' }, '', 'Salaun (terrassier)', 'Salaun'],
  // Somebody else of that name.
  [{ company: 'Salaun', tradeCode: 'TERRAS' }, '', 'Salaun (peintre)', 'Salaun (peintre)'],
  [{ company: 'Salaun', email: 'salaun.toiture@mail.example' }, '', 'Salaun (peintre)', 'Salaun (peintre)'],
  [{ company: 'Salaun' }, 'Salaun Élec', 'Salaun (peintre)', 'Salaun (peintre)'],
  [{ company: 'Salaun Conseil' }, '', 'Salaun (peintre)', 'Salaun (peintre)'],
  [{ company: 'Abgrall', contact: 'Jean Salaun' }, '', 'Salaun (peintre)', 'Salaun (peintre)'],
])('beside %j and the register’s "%s", "%s" is %s', (entered, earlier, owner, company) => {
  const ctx = site([aStakeholder('TCE', { contact: '', email: '', ...entered })])
  const register = [...ctx.register, anAction('A-002', { owner: earlier, tradeCode: 'TCE' })]
  expect(firmsOfList({ ...ctx, register }, [])({ owner, tradeCode: 'TCE' })?.company).toBe(company)
})

test('a name stays a firm of its own where another trade is known under it', () => {
  const kervella = aStakeholder('TCE', { company: 'Kervella', contact: '', email: 'jean@kervella.example' })
  const ctx = site([kervella, ...['Abgrall', 'Salaun', 'Salaun Plomberie'].map((name) => fromWorkbook('TCE', name))])
  const parties = { client: 'Fondation Abgrall', designer: 'Kervella Architectes' }
  const emails = { clientEmail: 'lea@courriel.example', designerEmail: 'yann@courriel.example' }
  const firmOf = firmsOfList({ ...ctx, site: { ...ctx.site, ...parties, ...emails } }, [])
  const names = ['Abgrall (peintre)', 'Kervella Architectes', 'Salaun (peintre)']
  expect(names.map((owner) => firmOf({ owner, tradeCode: 'TCE' })?.company)).toEqual(names)
})
