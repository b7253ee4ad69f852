// Damages each page of a database of three sites in turn, starts the application on it, and says what a user is left with:
//   npm run damage -- [page…]
// Every start has to end in a window that can save and be closed, with no more missing than stood on that page, and told.
import { availableParallelism } from 'node:os'
import { messageOf } from '../core/failureCodes.ts'
import { endApplications } from '../scenarios/scenarioApplication.ts'
import { DamagedPages } from '../scenarios/damagedPages.ts'

const pages = new DamagedPages()
const named = process.argv.slice(2).map(Number)
const left = named.length > 0 ? named : Array.from({ length: pages.count }, (_, at) => at + 1)
let failed = 0

async function work(): Promise<void> {
  for (let page = left.shift(); page !== undefined; page = left.shift()) {
    try {
      console.log(`page ${page} of ${pages.count}: ${await pages.use(page)}`)
    } catch (error) {
      failed++
      console.error(`page ${page} of ${pages.count}: FAILED — ${messageOf(error)}`)
    }
  }
}

await Promise.all(Array.from({ length: Math.max(1, Math.floor(availableParallelism() / 2)) }, work))
await endApplications()
console.log(failed === 0 ? 'Every start ended well.' : `${failed} ended badly.`)
process.exit(failed === 0 ? 0 : 1)
