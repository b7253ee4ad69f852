// Photos as a phone or a camera stores them: turned by a note in the file, or in a format of their own.

import { execFile } from 'node:child_process'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { messageOf, refuse } from '../core/failureCodes.ts'

const run = promisify(execFile)

const QUALITY = 85

/** A JPEG whose pixels stand upright. One that needs no turning comes back byte for byte. */
export async function uprightJpeg(jpeg: Buffer): Promise<Buffer> {
  if (exifOrientation(jpeg) === 1) return jpeg
  const { default: sharp } = await import('./imageLibrary.ts')
  return sharp(jpeg).autoOrient().jpeg({ quality: QUALITY }).toBuffer()
}

/** From 1, upright, to 8. Only the first Exif segment counts. */
function exifOrientation(jpeg: Buffer): number {
  let at = 2
  while (at + 4 <= jpeg.length && jpeg[at] === 0xff) {
    const marker = jpeg[at + 1]
    if (marker === START_OF_SCAN) return 1
    if (marker === APP1 && jpeg.toString('latin1', at + 4, at + 10) === 'Exif\0\0') {
      return tiffOrientation(jpeg.subarray(at + 10))
    }
    at += 2 + jpeg.readUInt16BE(at + 2)
  }
  return 1
}

const START_OF_SCAN = 0xda
const APP1 = 0xe1
const ORIENTATION = 274

function tiffOrientation(tiff: Buffer): number {
  if (tiff.length < 8) return 1
  const littleEndian = tiff.toString('latin1', 0, 2) === 'II'
  const uint16 = (at: number) => (littleEndian ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at))
  const directory = littleEndian ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4)
  if (uint16(2) !== 42 || directory + 2 > tiff.length) return 1

  const count = uint16(directory)
  for (let entry = directory + 2; entry < directory + 2 + 12 * count; entry += 12) {
    if (entry + 12 > tiff.length) return 1
    if (uint16(entry) !== ORIENTATION) continue
    const orientation = uint16(entry + 8)
    return orientation >= 1 && orientation <= 8 ? orientation : 1
  }
  return 1
}

/** Converts a HEIC or HEIF photo with the tools of the operating system, where it has them. */
export async function heicToJpeg(heic: Buffer, platform: NodeJS.Platform = process.platform): Promise<Buffer> {
  const folder = await mkdtemp(join(tmpdir(), 'qb-heic-'))
  try {
    const source = join(folder, 'photo.heic')
    const target = join(folder, 'photo.jpg')
    await writeFile(source, heic)
    await convert(source, target, platform)
    const jpeg = await readFile(target)
    if (jpeg.length < 4 || jpeg[0] !== 0xff || jpeg[1] !== 0xd8) refuse('heic_decode_failed')
    return await uprightJpeg(jpeg)
  } catch (error) {
    const reason = messageOf(error)
    if (reason.startsWith('heic_')) throw error
    refuse(`heic_decode_failed: ${reason}`, { cause: error })
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(() => {})
  }
}

async function convert(source: string, target: string, platform: NodeJS.Platform): Promise<void> {
  if (platform === 'darwin') {
    const options = ['-s', 'format', 'jpeg', '-s', 'formatOptions', String(QUALITY)]
    await run('sips', [...options, source, '--out', target], { timeout: 30_000 })
  } else if (platform === 'win32') {
    const script = windowsConversion(source, target)
    await run('powershell', ['-NoProfile', '-NonInteractive', '-Command', script], {
      timeout: 60_000,
      windowsHide: true,
    })
  } else {
    refuse('heic_unsupported_platform')
  }
}

export function windowsConversion(source: string, target: string): string {
  // PowerShell takes typographic quotes for plain ones, and a user's name may hold one.
  const quoted = (path: string) => `'${path.replace(/['‘’‚‛]/g, '$&$&')}'`
  return [
    "$ErrorActionPreference = 'Stop'",
    'Add-Type -AssemblyName PresentationCore',
    `$source = [System.IO.File]::OpenRead(${quoted(source)})`,
    'try { $photo = [System.Windows.Media.Imaging.BitmapDecoder]::Create($source, ' +
      "[System.Windows.Media.Imaging.BitmapCreateOptions]'PreservePixelFormat', " +
      "[System.Windows.Media.Imaging.BitmapCacheOption]'OnLoad')",
    '$encoder = New-Object System.Windows.Media.Imaging.JpegBitmapEncoder',
    `$encoder.QualityLevel = ${QUALITY}`,
    '$encoder.Frames.Add([System.Windows.Media.Imaging.BitmapFrame]::Create($photo.Frames[0]))',
    `$target = [System.IO.File]::Create(${quoted(target)})`,
    'try { $encoder.Save($target) } finally { $target.Close() } } finally { $source.Close() }',
  ].join('; ')
}
