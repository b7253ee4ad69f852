import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { Vault } from './shell.ts'

function refuse(): never {
  throw new Error('no key store')
}

export const noVault: Vault = { available: () => false, encrypt: refuse, decrypt: refuse }

/** Opens the vault: one random key in the system's key store, read once. Without a store there is no encryption. */
export async function openVault(name: string): Promise<Vault> {
  const key = await readKey(name).catch(() => null)
  if (!key) return noVault
  return {
    available: () => true,
    encrypt(text) {
      const start = randomBytes(12)
      const cipher = createCipheriv('aes-256-gcm', key, start)
      const secret = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return Buffer.concat([start, cipher.getAuthTag(), secret])
    },
    decrypt(secret) {
      const decipher = createDecipheriv('aes-256-gcm', key, secret.subarray(0, 12), { authTagLength: 16 })
      decipher.setAuthTag(secret.subarray(12, 28))
      return Buffer.concat([decipher.update(secret.subarray(28)), decipher.final()]).toString('utf8')
    },
  }
}

/** A store that refuses is no reason for a new key: what the old one encrypted would be lost. */
async function readKey(name: string): Promise<Buffer | null> {
  const { AsyncEntry } = await import('@napi-rs/keyring')
  // Without naming the store, Linux may fall back to one that forgets everything when the machine restarts.
  const entry = new AsyncEntry(name, 'key', { linux: { store: 'secret-service' } })
  let text = await entry.getPassword()
  if (!text) {
    await entry.setPassword(randomBytes(32).toString('base64'))
    text = await entry.getPassword()
  }
  const key = Buffer.from(text ?? '', 'base64')
  return key.length === 32 ? key : null
}
