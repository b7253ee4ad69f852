import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { emptyRouting, type Connection, type Route } from '../core/models/treatments.ts'
import { endApplications, newHome, startApplication } from './scenarioApplication.ts'
import { withKeyStore } from './startConnected.ts'

afterAll(endApplications)

test('a key that was stored in one session is read in the next, and only with the key store', async () => {
  const home = newHome()
  const { env, under = [] } = withKeyStore({ home })
  const program = `
    import { openVault } from './desktop/keyStore.ts'
    import { Base } from './main/app/database.ts'
    const base = Base.open(process.argv[1], await openVault('Quillbeam'))
    base.putSecret('model-key:mistral', 'sk-123')
    base.putDoc('settings', 'app', null, { ...base.getDoc('settings', 'app'), routing: ${JSON.stringify(connected())} })`
  const [command = '', ...args] = [...under, process.execPath, '--input-type=module', '-e', program]
  const stored = spawnSync(command, [...args, join(home, 'data', 'quillbeam.db')], {
    cwd: join(import.meta.dirname, '..'),
    env: { ...process.env, ...env },
  })
  expect(stored.status, String(stored.stderr)).toBe(0)

  const next = await startApplication({ home, env, under })
  expect(await next.ask('loadSettings')).toMatchObject({ encryptedKey: true, secretStored: true, keySet: true })
  await next.quit()

  const without = await startApplication({ home })
  expect(await without.ask('loadSettings')).toMatchObject({ encryptedKey: false, secretStored: true, keySet: false })
  await without.quit()
})

/** One connection, on which worksheets are written. */
function connected(): object {
  const routing = emptyRouting()
  const profile = { id: 'mistral', revision: 1 }
  const connection: Connection = {
    id: 'mistral',
    label: 'Mistral',
    profile,
    endpoint: '',
    createdAt: '2026-01-05T08:00:00.000Z',
    supports: { worksheet: 'mistral-large' },
    offers: { text: 'mistral-large' },
    credential: { secretRef: 'model-key:mistral', revision: 1 },
  }
  const route: Route = {
    connectionId: 'mistral',
    requestedModel: 'mistral-large',
    configuration: { id: 'mistral', revision: 1 },
    profile,
    evidence: {
      revision: '1',
      protocolObserved: true,
      capability: 'supported',
      destination: { kind: 'not-established' },
      references: [],
    },
  }
  routing.connections.mistral = connection
  const authorizedAt = '2026-01-05T08:01:00.000Z'
  routing.assignments.worksheet = { treatment: 'worksheet', revision: 2, state: 'active', route, authorizedAt }
  return routing
}
