import { closeSync, fsyncSync, openSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

// What must still be there after a power cut.

const windows = process.platform === 'win32'

/** Windows flushes only what was opened for writing. */
export const FLUSH_MODE = windows ? 'r+' : 'r'

export function syncFile(path: string): void {
  const file = openSync(path, FLUSH_MODE)
  try {
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
}

/** Flushes the names in a folder, which Windows neither can nor needs to. */
export function syncFolder(path: string): void {
  if (!windows) syncFile(path)
}

/** Writes a small file whole or not at all. */
export function writeWhole(path: string, text: string, mode?: number): void {
  const beside = `${path}.tmp`
  writeFileSync(beside, text, { mode, flush: true })
  renameSync(beside, path)
  syncFolder(dirname(path))
}
