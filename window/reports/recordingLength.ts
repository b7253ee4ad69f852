// How long a recorded sound is. Its file names no duration, and a clock also counts the time in which nothing was heard.

/** What holds the rest of the file, as the browser writes it: entered, never skipped. */
const CONTAINERS = new Set([0x18538067, 0x1f43b675])
const SIMPLE_BLOCK = 0xa3
/** The track's number, the time and the flags stand before the sound. */
const BLOCK_HEAD = 4

/** Counts the seconds of a WebM recording while its bytes arrive, wherever they are cut. */
export class OpusLength {
  seconds = 0
  private rest = new Uint8Array()

  read(bytes: Uint8Array): void {
    const all = new Uint8Array(this.rest.length + bytes.length)
    all.set(this.rest)
    all.set(bytes, this.rest.length)
    let at = 0
    for (;;) {
      const id = numberAt(all, at, 0)
      const size = id && numberAt(all, at + id.length, 1)
      if (!id || !size) break
      const content = at + id.length + size.length
      if (CONTAINERS.has(id.value)) {
        at = content
        continue
      }
      if (content + size.value > all.length) break
      if (id.value === SIMPLE_BLOCK) this.seconds += packetSeconds(all, content + BLOCK_HEAD)
      at = content + size.value
    }
    this.rest = all.slice(at)
  }
}

/** A number of one to eight bytes. The zeros before its first bit tell how many; in a size that bit doesn't count. */
function numberAt(bytes: Uint8Array, at: number, uncounted: 0 | 1): { value: number; length: number } | null {
  const first = bytes[at]
  if (first === undefined) return null
  const length = Math.clz32(first) - 23
  if (at + length > bytes.length) return null
  let value = uncounted ? first & (0xff >> length) : first
  for (let next = 1; next < length; next++) value = value * 256 + bytes[at + next]!
  return { value, length }
}

/** The first byte of an Opus packet names the length of its frames, and the second their number where there are many. */
function packetSeconds(bytes: Uint8Array, at: number): number {
  const [kind = 0, count = 0] = [bytes[at], bytes[at + 1]]
  const mode = kind >> 3
  const lengths = mode < 12 ? [10, 20, 40, 60] : mode < 16 ? [10, 20, 10, 20] : [2.5, 5, 10, 20]
  const frames = [1, 2, 2, count & 0x3f][kind & 3]!
  return (lengths[mode & 3]! * frames) / 1000
}
