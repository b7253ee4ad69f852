import { randomUUID } from 'node:crypto'
import { rm, writeFile } from 'node:fs/promises'
import { rename } from './patientRename.ts'
import { canonicalDestination } from './realPaths.ts'

/** Writes a file that may replace another: beside it first, so that at any moment one of the two is there and whole. */
export async function replaceFile(path: string, content: string | Uint8Array | Iterable<string>): Promise<void> {
  const target = canonicalDestination(path)
  const beside = `${target}.${randomUUID().slice(0, 8)}.tmp`
  try {
    await writeFile(beside, content, { flag: 'wx', flush: true })
    await rename(beside, target)
  } catch (error) {
    await rm(beside, { force: true })
    throw error
  }
}
