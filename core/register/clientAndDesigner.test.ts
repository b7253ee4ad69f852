/*
 * A client or designer is often listed under a shorter name than the site's own details give.
 * These cases check that full names, roles, first names and initials still lead to the right entry
 * of the register.
 */
import { expect, test } from 'vitest'
import { aStakeholder } from '../worksheets/testSite.ts'
import { addressOf } from './sitePeople.ts'
import { fromWorkbook, site } from './testPeople.ts'
import { firmMeant } from './whoIsMeant.ts'

test('a town hall is the client of its own sites alone', () => {
  const ofTown = site([])
  const privateOne = { ...ofTown, site: { ...ofTown.site, client: 'SCI Ravel' } }
  expect([ofTown, privateOne].map((ctx) => firmMeant(ctx, { name: 'Mairie' })?.company)).toEqual([
    'Ville de Sarzac',
    'Mairie',
  ])
})

const listedOtherwise = site(
  [
    fromWorkbook('TCE', 'Trust'),
    aStakeholder('TCE', { id: 'hyde', company: 'Hyde', contact: '', email: 'bob@hyde-masonry.example' }),
    fromWorkbook('TCE', 'Lowe'),
  ],
  ['Julian Ward <julian@lowe.example>'],
)
// The site's details are filled in here, before any row runs, and all rows below share them.
Object.assign(listedOtherwise.site, { client: 'Marram House Trust' })
Object.assign(listedOtherwise.site, { designer: 'Lowe Hyde Architects', designerEmail: 'office@lowe.example' })

test.each([
  // said                  firm of the register
  ['Marram House Trust', 'Trust'],
  ['Trust', 'Trust'],
  ['Client', 'Trust'],
  ['Lowe Hyde Architects', 'Lowe'],
  ['Architect', 'Lowe'],
  ['Julian', 'Lowe'],
  ['MHT', 'Trust'],
  ['LHA', 'Lowe'],
  // A mason whose trade nobody has entered, and who has his address elsewhere.
  ['Hyde', 'Hyde'],
])('"%s", of a client and a designer whom the register calls otherwise, is %s', (said, company) => {
  // The register's wording has to win over what was said, and the firm has to carry its register
  // entry: "MHT" gives "Trust" for both.
  const firm = firmMeant(listedOtherwise, { name: said })
  expect([firm?.company, firm?.stakeholder?.company]).toEqual([company, company])
})

// The initials of Westmarch Fire and Rescue Service skip "and", which gives WFRS, with or without
// dots. Under GO the same letters belong to another firm, and FRS lacks one.
test.each([
  // listed as                      the client's?
  [fromWorkbook('TCE', 'WFRS'), true],
  [fromWorkbook('CLIENT', 'W.F.R.S.'), true],
  [fromWorkbook('GO', 'WFRS'), false],
  [fromWorkbook('TCE', 'FRS'), false],
])('the client is known by its initials, unless another trade bears them: %j', (listed, isClient) => {
  const ctx = site([listed])
  const sheet = { ...ctx.site, client: 'Westmarch Fire and Rescue Service', clientEmail: 'estates@wfrs.example' }
  expect(addressOf(sheet, listed)).toBe(isClient ? sheet.clientEmail : '')
  // A meeting that names them in full opens no second letter.
  const inFull = firmMeant({ ...ctx, site: sheet }, { name: sheet.client })
  // Identity matters here: the client's full name must lead to the listed entry itself, or to no
  // entry where the listed firm is somebody else.
  expect(inFull?.stakeholder).toBe(isClient ? listed : undefined)
})
