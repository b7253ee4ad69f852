import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export const NOTICES = 'THIRD-PARTY-NOTICES.txt'

/** A library as package-lock.json names it. */
export interface Locked {
  version: string
  integrity?: string
  dev?: boolean
  license?: string
  os?: string | string[]
  cpu?: string | string[]
  libc?: string | string[]
  dependencies?: Record<string, string>
  optionalDependencies?: Record<string, string>
}

/** By their folders, such as "node_modules/ws". */
export function lockedLibraries(root: string): Record<string, Locked> {
  return (JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8')) as { packages: Record<string, Locked> })
    .packages
}

export function libraryName(folder: string): string {
  return folder.slice(folder.lastIndexOf('node_modules/') + 'node_modules/'.length)
}

/** Gathers the licences of all components that the application is delivered with. */
export function writeNotices(root: string): void {
  const notices = Object.entries(lockedLibraries(root))
    .filter(([folder, { dev }]) => folder !== '' && !dev && existsSync(join(root, folder)))
    .map(([folder, locked]) => noticeOf(folder, locked, join(root, folder)))
  mkdirSync(join(root, 'build'), { recursive: true })
  writeFileSync(join(root, 'build', NOTICES), noticesText(notices))
}

/** `files` is where the library lies. */
export function noticeOf(folder: string, { version, license }: Locked, files: string): string {
  const texts = readdirSync(files, { withFileTypes: true })
    .filter((entry) => entry.isFile() && /^(licen[cs]e|notice|copying)/i.test(entry.name))
    .map((entry) => join(files, entry.name))
  // Its packages leave out the text, and name in their readme alone what they are made of.
  if (license?.includes('LGPL-3')) texts.push(join(files, 'README.md'), ...LESSER_GPL)
  return [
    `${libraryName(folder)} ${version} (${license ?? 'see below'})`,
    ...texts.map((path) => readFileSync(path, 'utf8').trim()),
  ].join('\n\n')
}

/** The lesser licence is an addition to the general one. */
const LESSER_GPL = ['LGPL-3.txt', 'GPL-3.txt'].map((name) => join(import.meta.dirname, 'licences', name))

export function noticesText(notices: string[]): string {
  return notices.join(`\n\n${'-'.repeat(80)}\n\n`)
}
