import { createPublicKey, type KeyObject, sign, verify } from 'node:crypto'
import valid from 'semver/functions/valid.js'
import type { Channel, Feed } from '../shell.ts'

// A feed is a folder of plain files on any web server: the archives, and for each channel and system one file that
// names the newest of them. Only its signature is trusted, not the server and not the way there.

export interface Release {
  channel: Channel
  /** Such as "linux-x64". */
  target: string
  version: string
  /** The archive's name, beside the feed's file. */
  file: string
  size: number
  sha256: string
}

export const OWN_TARGET = `${process.platform}-${process.arch}`

const LARGEST_FEED = 65_536

export function feedFileName(channel: Channel, target: string): string {
  return `${channel}-${target}.json`
}

export function signedFeed(release: Release, privateKey: KeyObject): string {
  const text = JSON.stringify(release)
  return JSON.stringify({ text, signature: sign(null, Buffer.from(text), privateKey).toString('base64') })
}

export function readPublicKey(publicKey: string): KeyObject {
  return createPublicKey({ key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' })
}

/** The newest version of a channel for this system, as the maker signed it. */
export async function newestRelease(feed: Feed, channel: Channel): Promise<Release> {
  const pieces: Uint8Array[] = []
  let size = 0
  for await (const piece of await feed.read(feedFileName(channel, OWN_TARGET), AbortSignal.timeout(30_000))) {
    if ((size += piece.length) > LARGEST_FEED) throw new Error('update_feed_invalid')
    pieces.push(piece)
  }
  const { text, signature } = parsed(Buffer.concat(pieces).toString())
  if (typeof text !== 'string' || typeof signature !== 'string') throw new Error('update_feed_invalid')
  if (!verify(null, Buffer.from(text), readPublicKey(feed.publicKey), Buffer.from(signature, 'base64'))) {
    throw new Error('update_signature_invalid')
  }
  const release = JSON.parse(text) as Release
  // The maker has signed the other channel's file too, and that of every system. The version will name a folder.
  if (release.channel !== channel || release.target !== OWN_TARGET || valid(release.version) !== release.version) {
    throw new Error('update_feed_invalid')
  }
  return release
}

function parsed(json: string): { text?: unknown; signature?: unknown } {
  try {
    return (JSON.parse(json) as object | null) ?? {}
  } catch {
    return {}
  }
}
