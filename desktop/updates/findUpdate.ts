import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import gt from 'semver/functions/gt.js'
import type { Channel, Feed, UpdateEvent } from '../shell.ts'
import { bringIn, remove } from './downloadUpdate.ts'
import { newestRelease, type Release } from './updateFeed.ts'
import type { Installation } from './installation.ts'

/** Looks for new versions and fetches them, one at a time however often it is asked. */
export class UpdateClient {
  private readonly installation: Installation
  private readonly feed: Feed
  private readonly tell: (event: UpdateEvent) => void
  private readonly tidied: Promise<void>
  private arriving: string | null = null

  constructor(installation: Installation, feed: Feed, compiled: string, tell: (event: UpdateEvent) => void) {
    this.installation = installation
    this.feed = feed
    this.tell = tell
    this.tidied = this.tidy(compiled).catch((error: Error) => tell({ type: 'warning', message: error.message }))
  }

  /** Ends when the feed has answered. A download goes on after that. */
  async check(channel: Channel): Promise<void> {
    const release = await newestRelease(this.feed, channel)
    const { installation, tell } = this
    const ready = installation.read('ready')
    if (this.arriving) tell({ type: 'available', version: this.arriving })
    else if (!gt(release.version, installation.running)) tell({ type: 'not-available' })
    else if (ready && !gt(release.version, ready)) tell({ type: 'downloaded', version: ready })
    else if (release.version === installation.read('refused')) throw new Error('update_version_refused')
    else void this.download(release)
  }

  private async download(release: Release): Promise<void> {
    const { version } = release
    this.arriving = version
    this.tell({ type: 'available', version })
    const outcome = await this.tidied
      .then(() => bringIn(this.installation, this.feed, release))
      .then(
        (): UpdateEvent => ({ type: 'downloaded', version }),
        (error: Error): UpdateEvent => {
          // Why a version was refused, in its own words: it is never tried again.
          if (error.message === 'update_version_refused') this.tell({ type: 'warning', message: String(error.cause) })
          return { type: 'error', message: error.message }
        },
      )
    this.arriving = null
    this.tell(outcome)
  }

  /** Removes the versions that were replaced, refused or cut off, and what was compiled of them. */
  private async tidy(compiled: string): Promise<void> {
    const { installation } = this
    const kept = [
      installation.running,
      ...(['current', 'next', 'ready'] as const).map((mark) => installation.read(mark)),
    ]
    const others = (await readdir(installation.versions)).filter((version) => !kept.includes(version))
    for (const version of others) await remove(join(installation.versions, version))
    await remove(installation.incoming)
    if (others.length > 0) await remove(compiled)
  }
}
