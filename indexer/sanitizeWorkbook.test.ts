import { deflateRawSync } from 'node:zlib'
import { describe, expect, test } from 'vitest'
import { assertWorkbookBudget, sanitizeWorkbook } from './sanitizeWorkbook.ts'
import { writeWorkbook } from './writeWorkbook.ts'
import { zip } from './zipArchive.ts'

const MB = 1024 * 1024

const REGISTER = writeWorkbook({ sheet: 'Registre', columns: [{ header: 'N°' }], rows: [['A-1']] })

describe('a workbook from outside', () => {
  const workbook = { name: 'xl/workbook.xml', data: Buffer.from('<workbook/>') }
  const part = (name: string, data: Uint8Array | string) => ({ name, data: Buffer.from(data as string) })
  // Whoever inflated these to their end would find them damaged, and say that.
  const cutOff = ({ name, data }: ReturnType<typeof part>) => ({
    name,
    data,
    deflated: deflateRawSync(data).subarray(0, -4),
  })
  const zeros = () => cutOff(part('xl/worksheets/sheet1.xml', Buffer.alloc(66 * MB)))

  test.each<[string, string, () => Buffer]>([
    [
      'claims 300 MiB',
      'xlsx_too_large',
      () => claiming(zip([cutOff(workbook), part('xl/media/a.png', 'x')]), 300 * MB),
    ],
    ['inflates to more than it says', 'xlsx_too_large', () => claiming(zip([workbook, zeros()]), 1000)],
    ['lies a little about a size', 'xlsx_zip_corrupt', () => claiming(zip([workbook, part('a', 'xyz')]), 2)],
    [
      'holds nested entities',
      'xlsx_zip_corrupt',
      () =>
        zip([workbook, part('xl/a.xml', '<?xml version="1.0"?>\n<!-- -->\n<!DOCTYPE a [<!ENTITY b "b">]><a>&b;</a>')]),
    ],
    ['names a part twice', 'xlsx_zip_duplicate_part', () => zip([workbook, workbook])],
    ['packs a part in an unknown way', 'xlsx_zip_method_unsupported', () => packedWith(12, zip([part('a', 'a')]))],
    ['has no workbook in it', 'xlsx_no_workbook', () => zip([part('word/document.xml', '')])],
    ['has more after its end', 'xlsx_not_a_zip', () => Buffer.concat([REGISTER, Buffer.from('x')])],
    ['is cut off', 'xlsx_not_a_zip', () => REGISTER.subarray(0, 900)],
    ['is empty', 'xlsx_not_a_zip', () => Buffer.alloc(0)],
    ['marks a larger kind of archive', 'xlsx_zip64_unsupported', () => claiming(zip([workbook]), 0xffffffff)],
    ['has lost its beginning', 'xlsx_zip_corrupt', () => Buffer.concat([Buffer.alloc(4), REGISTER.subarray(4)])],
  ])('that %s is refused at once: %s', (_, code, make) => {
    expect(() => sanitizeWorkbook(make())).toThrow(code)
  })

  test('is rebuilt from the parts that hold its cells', () => {
    const drawing = packedWith(12, zip([part('XL/Media/photo.png', 'x'.repeat(1000))]))
    expect(() => sanitizeWorkbook(drawing)).toThrow('xlsx_no_workbook')

    const full = zip([workbook, part('docProps/app.xml', 'x'), part('xl/theme/theme1.xml', 'x'), part('xl/b.xml', 'é')])
    const rebuilt = sanitizeWorkbook(withComment(full, 'a comment'))
    expect(rebuilt.equals(zip([workbook, part('xl/b.xml', 'é')]))).toBe(true)
    expect(assertWorkbookBudget(rebuilt)).toBe(workbook.data.length + 2)
    expect(() => assertWorkbookBudget(rebuilt, 5)).toThrow('xlsx_too_large')
    expect(() => sanitizeWorkbook(full, { maxPart: 5 })).toThrow('xlsx_too_large')
  })
})

/** The archive with another uncompressed size in the directory entry of its last part. */
function claiming(archive: Buffer, size: number): Buffer {
  archive.writeUInt32LE(size, archive.lastIndexOf('PK\x01\x02', undefined, 'latin1') + 24)
  return archive
}

function packedWith(method: number, archive: Buffer): Buffer {
  archive.writeUInt16LE(method, archive.lastIndexOf('PK\x01\x02', undefined, 'latin1') + 10)
  return archive
}

function withComment(archive: Buffer, comment: string): Buffer {
  const commented = Buffer.concat([archive, Buffer.from(comment)])
  commented.writeUInt16LE(comment.length, archive.length - 2)
  return commented
}
