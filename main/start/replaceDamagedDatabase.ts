import { createHash } from 'node:crypto'
import {
  closeSync,
  constants,
  copyFileSync,
  lstatSync,
  mkdtempSync,
  openSync,
  readFileSync,
  readSync,
  renameSync,
  rmSync,
} from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { refuse } from '../../core/failureCodes.ts'
import { syncFile, syncFolder, writeWhole } from '../../desktop/flushToDisk.ts'
import { recoveryMarker } from '../app/recoveryMarker.ts'
import { salvage } from './salvage.ts'

// Moves a damaged database into an archive beside it, and puts one in its place that holds all that can still be read. The
// files are touched only once verified copies of them are on the disk and named in a marker, and the marker goes last: a
// repair that was cut off is finished from it.

const SUFFIXES = ['', '-journal', '-wal', '-shm']
const LARGEST_MARKER = 4096

interface RecoveryManifest {
  /** The name of the archive's folder. */
  archive: string
  files: { suffix: string; hash: string }[]
  /** The hash of the database that takes their place. */
  repaired?: string
}

/** Answers the archive's folder. */
export function preserveAndResetBase(path: string): string {
  const marker = recoveryMarker(path)
  if (exists(marker)) return repair(path, readManifest(path))
  const manifest = preserve(path)
  try {
    return repair(path, manifest)
  } catch (error) {
    // Nothing has changed yet. On a full disk each attempt would leave another copy behind.
    if (!exists(marker)) rmSync(join(dirname(path), manifest.archive), { recursive: true, force: true })
    throw error
  }
}

function repair(path: string, manifest: RecoveryManifest): string {
  const archive = join(dirname(path), manifest.archive)
  if (!lstatSync(archive).isDirectory()) refuse('database_recovery_not_regular')
  requireUnchanged(path, manifest)
  const workshop = `${path}.repair`
  try {
    if (!exists(path) || digest(path) !== manifest.repaired) replace(path, manifest, archive, workshop)
  } finally {
    rmSync(workshop, { recursive: true, force: true })
  }
  rmSync(recoveryMarker(path))
  syncFolder(dirname(path))
  return archive
}

/** Puts the repaired database in the place of the damaged one. */
function replace(path: string, manifest: RecoveryManifest, archive: string, workshop: string): void {
  const folder = dirname(path)
  const listed = manifest.files.map(({ suffix }) => suffix)
  if (!presentSuffixes(path).every((suffix) => listed.includes(suffix))) refuse('database_recovery_source_changed')
  const repaired = salvage(join(archive, basename(path)), listed, workshop)
  syncFile(repaired)
  // Half a marker would refuse every opening, and every recovery too.
  writeWhole(recoveryMarker(path), JSON.stringify({ ...manifest, repaired: digest(repaired) }), 0o600)
  // The old log would be taken for that of the new file.
  for (const suffix of SUFFIXES.slice(1)) rmSync(path + suffix, { force: true })
  syncFolder(folder)
  renameSync(repaired, path)
  syncFolder(folder)
}

function preserve(path: string): RecoveryManifest {
  const files = presentSuffixes(path).map((suffix) => ({ suffix, hash: digest(path + suffix) }))
  if (files.length === 0) refuse('database_recovery_source_missing')
  const archive = mkdtempSync(`${path}.preserved-`)
  try {
    for (const { suffix } of files) {
      const copy = join(archive, basename(path) + suffix)
      copyFileSync(path + suffix, copy, constants.COPYFILE_EXCL)
      syncFile(copy)
    }
    syncFolder(archive)
    syncFolder(dirname(path))
  } catch (error) {
    rmSync(archive, { recursive: true })
    throw error
  }
  return { archive: basename(archive), files }
}

/** Every copy is what was recorded, and so is every file that has not been deleted yet. */
function requireUnchanged(path: string, { archive, files, repaired }: RecoveryManifest): void {
  for (const { suffix, hash } of files) {
    const copy = join(dirname(path), archive, basename(path) + suffix)
    const source = path + suffix
    if (digest(copy) !== hash || (exists(source) && ![hash, repaired].includes(digest(source)))) {
      refuse('database_recovery_copy_changed')
    }
  }
}

function readManifest(path: string): RecoveryManifest {
  const marker = recoveryMarker(path)
  const found = lstatSync(marker)
  const manifest = found.isFile() && found.size <= LARGEST_MARKER && parsed(readFileSync(marker, 'utf8'))
  if (!isManifest(manifest, basename(path))) refuse('database_recovery_manifest_invalid')
  return manifest
}

function isManifest(value: unknown, database: string): value is RecoveryManifest {
  const { archive, files } = (value ?? {}) as { archive?: unknown; files?: unknown }
  if (typeof archive !== 'string' || archive !== basename(archive)) return false
  if (!archive.startsWith(`${database}.preserved-`) || !Array.isArray(files) || files.length === 0) return false
  return (
    files.every((file) => SUFFIXES.includes(file?.suffix) && typeof file.hash === 'string') &&
    files.every(({ hash }) => /^[0-9a-f]{64}$/.test(hash)) &&
    new Set(files.map(({ suffix }) => suffix)).size === files.length
  )
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** The SHA-256 of a regular file. */
function digest(path: string): string {
  if (!lstatSync(path).isFile()) refuse('database_recovery_not_regular')
  const hash = createHash('sha256')
  const block = Buffer.alloc(1024 * 1024)
  const file = openSync(path, 'r')
  try {
    for (let size = readSync(file, block); size > 0; size = readSync(file, block)) hash.update(block.subarray(0, size))
  } finally {
    closeSync(file)
  }
  return hash.digest('hex')
}

function presentSuffixes(path: string): string[] {
  return SUFFIXES.filter((suffix) => exists(path + suffix))
}

/** A link that leads nowhere is there too. */
function exists(path: string): boolean {
  return lstatSync(path, { throwIfNoEntry: false }) !== undefined
}
