// ZIP archives, the wrapping of workbooks and Word documents: written, and taken apart with care. An archive from outside
// may claim any size and inflate to any other, so nothing here inflates past a limit.

import { crc32, deflateRawSync, inflateRawSync } from 'node:zlib'
import { refuse } from '../core/failureCodes.ts'

export interface ZipEntry {
  /** A path inside the archive, with "/" between its names. */
  name: string
  data: Uint8Array
  /** The same data in raw deflate, when it is at hand. */
  deflated?: Uint8Array
}

export interface ArchiveLimits {
  maxPart: number
  maxTotal: number
}

const LOCAL_HEADER = 0x04034b50
const CENTRAL_HEADER = 0x02014b50
const END_RECORD = 0x06054b50

const NAMES_IN_UTF8 = 0x0800
const DEFLATE = 8
const FIRST_OF_JANUARY_1980 = 0x0021

export function zip(entries: ZipEntry[]): Buffer {
  const parts: Uint8Array[] = []
  const directory: Uint8Array[] = []
  let offset = 0
  for (const entry of entries) {
    const name = Buffer.from(entry.name)
    const deflated = entry.deflated ?? deflateRawSync(entry.data)
    // What the local header and the central one have in common.
    const facts = Buffer.alloc(26)
    facts.writeUInt16LE(20, 0)
    facts.writeUInt16LE(NAMES_IN_UTF8, 2)
    facts.writeUInt16LE(DEFLATE, 4)
    facts.writeUInt16LE(FIRST_OF_JANUARY_1980, 8)
    facts.writeUInt32LE(crc32(entry.data), 10)
    facts.writeUInt32LE(deflated.length, 14)
    facts.writeUInt32LE(entry.data.length, 18)
    facts.writeUInt16LE(name.length, 22)

    parts.push(uint32(LOCAL_HEADER), facts, name, deflated)

    const place = Buffer.alloc(14)
    place.writeUInt32LE(offset, 10)
    directory.push(uint32(CENTRAL_HEADER), uint16(20), facts, place, name)
    offset += 30 + name.length + deflated.length
  }
  const end = Buffer.alloc(22)
  end.writeUInt32LE(END_RECORD, 0)
  end.writeUInt16LE(entries.length, 8)
  end.writeUInt16LE(entries.length, 10)
  end.writeUInt32LE(
    directory.reduce((size, part) => size + part.length, 0),
    12,
  )
  end.writeUInt32LE(offset, 16)
  return Buffer.concat([...parts, ...directory, end])
}

/** The sum of the sizes that an archive declares. One over the limit is refused before anything is inflated. */
export function declaredSize(archive: Buffer, maxTotal: number): number {
  let total = 0
  for (const part of partsOf(archive)) {
    total += part.size
    if (total > maxTotal) refuse('xlsx_too_large')
  }
  return total
}

/**
 * The same archive made anew without the parts that `dropped` names, which are never inflated. Its readers can trust its
 * sizes and find every part once.
 */
export function rebuildArchive(
  archive: Buffer,
  dropped: RegExp,
  { maxPart, maxTotal }: ArchiveLimits,
  mainPart?: string,
): Buffer {
  declaredSize(archive, maxTotal)
  const kept = new Map<string, ZipEntry>()
  let total = 0
  for (const part of partsOf(archive)) {
    if (dropped.test(part.name)) continue
    const entry = readPart(archive, part, Math.min(maxPart, maxTotal - total))
    if (entry.data.length !== part.size || declaresEntities(entry.data)) refuse('xlsx_zip_corrupt')
    total += entry.data.length
    if (total > maxTotal) refuse('xlsx_too_large')
    if (kept.has(part.name)) refuse('xlsx_zip_duplicate_part')
    kept.set(part.name, entry)
  }
  if (mainPart && ![...kept.keys()].some((name) => name.toLowerCase() === mainPart)) refuse('xlsx_no_workbook')
  return zip([...kept.values()])
}

/** The parts that `wanted` names, as they are: they are no XML, and go to no reader of it. */
export function foreignParts(archive: Buffer, wanted: RegExp, { maxPart, maxTotal }: ArchiveLimits): ZipEntry[] {
  let total = 0
  return [...partsOf(archive)]
    .filter(({ name }) => wanted.test(name))
    .map((part) => {
      const entry = readPart(archive, part, Math.min(maxPart, maxTotal - total))
      total += entry.data.length
      return entry
    })
}

interface Part {
  name: string
  method: number
  compressedSize: number
  /** As the archive declares it. */
  size: number
  offset: number
}

function* partsOf(archive: Buffer): Generator<Part> {
  const end = endRecord(archive)
  const count = archive.readUInt16LE(end + 10)
  let at = archive.readUInt32LE(end + 16)
  if (count === 0xffff || at === 0xffffffff) refuse('xlsx_zip64_unsupported')
  for (let index = 0; index < count; index++) {
    if (at + 46 > archive.length || archive.readUInt32LE(at) !== CENTRAL_HEADER) refuse('xlsx_not_a_zip')
    const nameEnd = at + 46 + archive.readUInt16LE(at + 28)
    const next = nameEnd + archive.readUInt16LE(at + 30) + archive.readUInt16LE(at + 32)
    if (next > archive.length) refuse('xlsx_not_a_zip')
    const size = archive.readUInt32LE(at + 24)
    if (size === 0xffffffff) refuse('xlsx_zip64_unsupported')
    yield {
      name: archive.toString('utf8', at + 46, nameEnd),
      method: archive.readUInt16LE(at + 10),
      compressedSize: archive.readUInt32LE(at + 20),
      size,
      offset: archive.readUInt32LE(at + 42),
    }
    at = next
  }
}

/** Where the archive's end record begins. A comment may follow it, and nothing else. */
function endRecord(archive: Buffer): number {
  const last = archive.length - 22
  for (let at = last; at >= Math.max(0, last - 0xffff); at--) {
    if (archive.readUInt32LE(at) === END_RECORD && at + 22 + archive.readUInt16LE(at + 20) === archive.length) return at
  }
  refuse('xlsx_not_a_zip')
}

function readPart(archive: Buffer, { name, method, compressedSize, offset }: Part, cap: number): ZipEntry {
  if (offset + 30 > archive.length || archive.readUInt32LE(offset) !== LOCAL_HEADER) refuse('xlsx_zip_corrupt')
  const start = offset + 30 + archive.readUInt16LE(offset + 26) + archive.readUInt16LE(offset + 28)
  if (start + compressedSize > archive.length) refuse('xlsx_zip_corrupt')
  const stored = archive.subarray(start, start + compressedSize)

  if (method === 0) {
    if (stored.length > cap) refuse('xlsx_too_large')
    return { name, data: stored }
  }
  if (method !== DEFLATE) refuse('xlsx_zip_method_unsupported')
  try {
    return { name, data: inflateRawSync(stored, { maxOutputLength: Math.max(1, cap) }), deflated: stored }
  } catch (cause) {
    const tooLarge = (cause as NodeJS.ErrnoException).code === 'ERR_BUFFER_TOO_LARGE'
    refuse(tooLarge ? 'xlsx_too_large' : 'xlsx_zip_corrupt', { cause })
  }
}

/** Office documents never carry a document type. Where one stands, it is there to blow up entities. */
function declaresEntities(data: Uint8Array): boolean {
  const opening = Buffer.from(data.buffer, data.byteOffset, Math.min(data.length, 4096)).toString('latin1')
  return /^[^<]*(?:<\?[^>]*>\s*|<!--(?:(?!-->).)*-->\s*)*<!DOCTYPE/is.test(opening)
}

function uint16(value: number): Buffer {
  const bytes = Buffer.alloc(2)
  bytes.writeUInt16LE(value)
  return bytes
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32LE(value)
  return bytes
}
