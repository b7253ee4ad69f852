import { spawnSync } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { publicKeyText } from './updateArchive.ts'
import { assemble } from './assembly.ts'

let home: string
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'quillbeam-package-'))
})
afterEach(() => rmSync(home, { recursive: true }))

// The first run on a machine fetches these systems' runtimes. Nothing here can show that they start.
test.each([
  ['win32-x64', 'node.exe', '4d5a', 'MZ'],
  ['darwin-arm64', 'node', 'cffaedfe', '#!/bin/sh'],
] as const)(
  'the package for %s holds that system’s programs and no other’s',
  { timeout: 300_000 },
  (target, runtime, magic, launcherStart) => {
    const { application, launcher } = assemble(home, target, { QUILLBEAM_TELEMETRY_KEY: `$& 'clé'` })
    const files = readdirSync(application, { recursive: true, encoding: 'utf8' })
    const programs = [runtime, ...files.filter((file) => /\.(node|dll|dylib|so[.\d]*)$/.test(file))]
    for (const library of ['sharp', 'keyring']) expect(programs.join()).toContain(`${library}-${target}`)
    for (const file of programs) expect(readFileSync(join(application, file)).toString('hex', 0, 4)).toMatch(magic)
    expect(readFileSync(launcher, 'latin1').startsWith(launcherStart)).toBe(true)
    const notices = readFileSync(join(application, 'resources', 'THIRD-PARTY-NOTICES.txt'), 'utf8')
    expect([notices.includes(`@img/sharp-${target} `), notices.includes('@img/sharp-linux-x64 ')]).toEqual([
      true,
      false,
    ])
    for (const told of ['GNU LESSER GENERAL PUBLIC LICENSE', 'GNU GENERAL PUBLIC LICENSE', '| libvips ']) {
      expect(notices).toContain(told)
    }
    expect(readFileSync(join(application, 'main', 'build.js'), 'utf8')).toMatch(/TELEMETRY_KEY += "\$& 'clé'"/)
  },
)

/** What a fresh Windows 10 brings, without anything of Microsoft's being installed first. */
const FRESH_WINDOWS =
  /^(?:kernel32|ntdll|user32|advapi32|shell32|shlwapi|ole32|oleaut32|crypt32|bcrypt|bcryptprimitives|ws2_32|dnsapi|iphlpapi|userenv|winmm|dbghelp|msvcrt|ucrtbase|api-ms-win-(?:core|crt)-[\w-]+)\.dll$/i

test('what runs on Windows needs only what comes with it or with the package', { timeout: 300_000 }, () => {
  const { application, launcher } = assemble(home, 'win32-x64', {})
  const files = readdirSync(application, { recursive: true, encoding: 'utf8' }).map((file) => join(application, file))
  const programs = [launcher, ...files.filter((file) => /\.(?:node|dll|exe)$/.test(file))]
  const missing = programs.flatMap((file) => {
    const { stdout } = spawnSync('x86_64-w64-mingw32-objdump', ['--private-headers', file], { encoding: 'utf8' })
    const needed = [...stdout.matchAll(/DLL Name: (\S+)/g)].map(([, name = '']) => name)
    expect(needed).not.toEqual([])
    return needed.filter((name) => !FRESH_WINDOWS.test(name) && !existsSync(join(dirname(file), name)))
  })
  expect(missing).toEqual([])
})

const key = publicKeyText(generateKeyPairSync('ed25519').publicKey)

test.each([
  ['https://feed.example', undefined, 'FEED_PUBLIC_KEY'],
  ['https://feed.example', key.slice(8), 'FEED_PUBLIC_KEY'],
  ['https://feed.example', publicKeyText(generateKeyPairSync('x25519').publicKey), 'FEED_PUBLIC_KEY'],
  ['feed.example', key, 'FEED_URL'],
])('no package is made that could never update (%#)', (address, publicKey, setting) => {
  const settings = { QUILLBEAM_FEED_URL: address, QUILLBEAM_FEED_PUBLIC_KEY: publicKey }
  expect(() => assemble(home, 'linux-x64', settings)).toThrow(setting)
})
