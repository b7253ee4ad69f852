import { existsSync, readFileSync } from 'node:fs'
import { join, posix } from 'node:path'

/** Where our own code lies below the application's root. No library does, and nothing of the user's. */
const OWN_CODE =
  /^(?:main|desktop|indexer|bridge|core|locales|window|dist\/window)\/(?!.*node_modules\/).+\.(?:tsx?|js)$/

/** The window's own address, and that of a developer's page server. */
const PAGE = /^https?:\/\/(?:quillbeam\.localhost|localhost|127\.0\.0\.1)(?::\d+)?\/+/i

/** The application's own code files, as the frames of a stack name them. */
export class CodeFiles {
  private readonly appRoot: string
  private readonly platform: string
  private readonly relatives = new Map<string, string | undefined>()
  private readonly chunkIds = new Map<string, string | undefined>()

  constructor(appRoot: string, platform: string = process.platform) {
    this.appRoot = appRoot
    this.platform = platform
  }

  /** The path below the application's root; nothing unless the frame names one of our files, and that exists. */
  relativeInApp(file: string): string | undefined {
    if (this.relatives.has(file)) return this.relatives.get(file)
    const found = this.candidates(file)
      .map((path) => posix.normalize(path))
      .find((path) => OWN_CODE.test(path) && existsSync(join(this.appRoot, path)))
    if (this.relatives.size < 2000) this.relatives.set(file, found)
    return found
  }

  /** The id of its release, which the packaging writes on a code file's last line. */
  chunkIdFor(relative: string): string | undefined {
    if (!this.chunkIds.has(relative)) this.chunkIds.set(relative, releaseIdOf(join(this.appRoot, relative)))
    return this.chunkIds.get(relative)
  }

  private candidates(file: string): string[] {
    const [place = ''] = file.split('?')
    if (PAGE.test(place)) return ['dist/window/', 'window/', ''].map((folder) => folder + place.replace(PAGE, ''))
    const path = (place.startsWith('file://') ? pathOf(place) : place).replaceAll('\\', '/')
    const root = this.appRoot.replaceAll('\\', '/').replace(/\/*$/, '/')
    const compared = (text: string): string => (this.platform === 'win32' ? text.toLowerCase() : text)
    return compared(path).startsWith(compared(root)) ? [path.slice(root.length)] : []
  }
}

function pathOf(address: string): string {
  try {
    return decodeURIComponent(address.slice('file://'.length)).replace(/^\/(?=[a-z]:\/)/i, '')
  } catch {
    return ''
  }
}

function releaseIdOf(file: string): string | undefined {
  try {
    return /^\/\/# releaseId=([A-Za-z\d-]{8,64})$/m.exec(readFileSync(file, 'utf8').slice(-4096))?.[1]
  } catch {
    return undefined
  }
}
