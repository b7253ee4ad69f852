import { afterEach, beforeEach, expect, test } from 'vitest'
import { modelRequests } from '../modelRequests.ts'
import { type Models, startModels } from '../testing/startModels.ts'
import { HANG_UP, Reply, type Providers } from '../testing/standInProviders.ts'

const { readModelAccount } = modelRequests

let models: Models
let providers: Providers
beforeEach(async () => {
  models = await startModels()
  providers = models.providers
})
afterEach(() => models.stop())

// In the first row 20 − 4.5 leaves 15.5, and a null limit means uncapped. In the second a balance
// of 0 still counts as read, and 10 − 4 leaves 6. In the third the usage is absent and the key
// request breaks off, so both stay unknown.
test.each([
  [{ total_credits: 20, total_usage: 4.5 }, { limit: null }, { balance: 15.5, keyLimit: 'uncapped', readKey: true }],
  [
    { total_credits: 5, total_usage: 5 },
    { limit: 10, usage: 4 },
    { balance: 0, readBalance: true, keyRemaining: 6 },
  ],
  [{ total_credits: 20 }, null, { balance: null, readBalance: false, keyLimit: null, readKey: false }],
])('credits %j and key %j read as %j', async (credits, key, reading) => {
  // No connection exists yet, so there is no key to ask with.
  expect(await readModelAccount()).toBeNull()
  await models.activate('openrouter')
  providers.intercept = ({ service }) =>
    service === 'credits' ? new Reply(200, { data: credits }) : key ? new Reply(200, { data: key }) : HANG_UP
  expect(await readModelAccount()).toMatchObject(reading)
})
