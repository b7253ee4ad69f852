import { plainAddress, usableAddress } from './firmAddresses.ts'
import { partiesOf } from './clientAndDesigner.ts'
import { isCalled } from './firmNames.ts'
import { addressOf, isSitePerson, type PeopleContext } from './sitePeople.ts'
import { isOurName } from './ourName.ts'

/**
 * The addresses whose mail belongs to the site, and the firms that have none. Those that a mail brought to an earlier
 * version are followed until the user says.
 */
export function knownSenders(ctx: PeopleContext): { addresses: string[]; without: string[] } {
  const people = ctx.stakeholders.filter(isSitePerson(ctx))
  const followed = people.filter(({ receives }) => receives !== 'nothing')
  const addresses = [...partiesOf(ctx.site), ...followed].map(({ email }) => plainAddress(email).toLowerCase())
  const isFollowed = (company: string) =>
    followed.some((one) => isCalled(one, company) && (usableAddress(one.email) || addressOf(ctx.site, one)))
  const without = people.map(({ company }) => company).filter((name) => !isFollowed(name) && !isOurName(ctx, name))
  return { addresses: [...new Set(addresses.filter(Boolean))], without: [...new Set(without)] }
}
