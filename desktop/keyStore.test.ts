import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'quillbeam-vault-'))
afterAll(() => rmSync(home, { recursive: true }))

/** Opens the vault in a process of its own, between the commands of a shell script. */
function inSession(before: string[], commands: string): string[] {
  const vault = `import { openVault } from ${JSON.stringify(join(import.meta.dirname, 'keyStore.ts'))}
    const vault = await openVault('Quillbeam')`
  const env = {
    PATH: process.env['PATH'],
    HOME: home,
    NODE: process.execPath,
    OPEN: vault,
    DBUS_SESSION_BUS_ADDRESS: 'unix:path=/nowhere',
  }
  const [program = 'sh', ...args] = [...before, 'sh', '-c', commands]
  const { stdout } = spawnSync(program, args, { env, encoding: 'utf8' })
  return stdout.trim().split('\n')
}

const node = (script: string) => `"$NODE" --input-type=module -e "$OPEN; ${script}"`
const hasKeyring =
  spawnSync('sh', ['-c', 'command -v dbus-run-session && command -v gnome-keyring-daemon']).status === 0

test.skipIf(!hasKeyring)('a secret survives a restart, and only whole (needs a key store)', () => {
  const [secret, text, changed] = inSession(
    ['dbus-run-session', '--'],
    `printf test | gnome-keyring-daemon --unlock --components=secrets > /dev/null
     SECRET=$(${node(`console.log(Buffer.from(vault.encrypt('clé œ')).toString('hex'))`)})
     echo $SECRET
     ${node(`console.log(vault.decrypt(Buffer.from('$SECRET', 'hex')))`)}
     ${node(`const other = Buffer.from('$SECRET', 'hex'); other[other.length - 1] ^= 1
       try { vault.decrypt(other) } catch { console.log('refused') }`)}`,
  )
  expect(secret).toMatch(/^[0-9a-f]{70,}$/)
  expect(text).toBe('clé œ')
  expect(changed).toBe('refused')
})

test('without a key store there is no encryption', () => {
  const refused = `try { vault.encrypt('clé') } catch { console.log('refused') }`
  expect(inSession([], node(`console.log(vault.available()); ${refused}`))).toEqual(['false', 'refused'])
})
