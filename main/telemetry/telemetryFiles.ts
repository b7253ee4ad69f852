import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

// The small files of the telemetry folder. None of them is worth a failure: what cannot be written stays in memory.

export function writeQuietly(file: string, text: string): void {
  try {
    mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
    writeFileSync(`${file}.tmp`, text, { mode: 0o600 })
    renameSync(`${file}.tmp`, file)
  } catch {
    // The next change writes it again.
  }
}

/** Undefined for a file that is missing or no JSON. */
export function readQuietly(file: string): unknown {
  try {
    return JSON.parse(readFileSync(file, 'utf8'))
  } catch {
    return undefined
  }
}

export function removeQuietly(file: string): void {
  try {
    rmSync(file)
  } catch {
    // It was not there.
  }
}
