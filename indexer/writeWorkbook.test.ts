/*
 * Writes one sample register as a workbook when the module loads, then reads those bytes back
 * twice: through the xlsx reader, which shows what a spreadsheet program would get, and as raw
 * XML, which shows details the reader hides. The remaining tests call the helpers of the writer
 * directly on their edge values.
 */
import { inflateRawSync } from 'node:zlib'
import { read, utils } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { cellXml, columnLetters, encodeXml, sheetName, writeWorkbook } from './writeWorkbook.ts'

const REGISTER = writeWorkbook({
  sheet: 'Registre [lot 2]: été/hiver',
  columns: [{ header: 'N°', width: 9 }, { header: 'Action' }, { header: 'Levée' }],
  rows: [
    ['A-1', 'Poser <la> "porte" & peindre\u0007\tle local', true],
    [2.5, '', null, 'au-delà'],
  ],
})

test('a written workbook is read back as it was meant', () => {
  const workbook = read(REGISTER)
  expect(workbook.SheetNames).toEqual(['Registre lot 2 été hiver'])
  const sheet = workbook.Sheets[workbook.SheetNames[0]!]!
  expect(utils.sheet_to_json(sheet, { header: 1 })).toEqual([
    ['N°', 'Action', 'Levée'],
    ['A-1', 'Poser <la> "porte" & peindre\tle local', true],
    [2.5, undefined, undefined, 'au-delà'],
  ])
  const xml = partOf(REGISTER, 'xl/worksheets/sheet1.xml')
  expect(xml).toContain('<cols><col min="1" max="1" width="9" customWidth="1"/></cols>')
  expect(xml).toContain('<row r="1"><c r="A1" s="1" t="inlineStr">')
  // The 2.5 stands in row 3, after the header and the row of A-1, and its empty string in column B
  // must leave no cell.
  expect(xml).not.toContain('r="B3"')
})

test.each([
  [0, 'A'],
  [25, 'Z'],
  [26, 'AA'],
  [701, 'ZZ'],
  [702, 'AAA'],
])('column %i is %s', (index, letters) => {
  expect(columnLetters(index)).toBe(letters)
})

test.each([
  ['x'.repeat(40), 'x'.repeat(31)],
  ['[]:*?/\\', 'Feuil1'],
  ['😀'.repeat(32), '😀'.repeat(31)],
])('the sheet "%s" is named "%s"', (text, name) => {
  expect(sheetName(text)).toBe(name)
})

test('cells and texts are written as spreadsheet programs want them', () => {
  expect(cellXml('A1', 0)).toBe('<c r="A1"><v>0</v></c>')
  expect(cellXml('A1', false, 1)).toBe('<c r="A1" s="1" t="b"><v>0</v></c>')
  expect(cellXml('A1', Infinity)).toContain('Infinity</t>')
  expect(encodeXml("l'<a>\u0085\ufffe\r\n")).toBe("l'&lt;a&gt;\r\n")
})

function partOf(archive: Buffer, name: string): string {
  // Relies on zip writing no extra field, so that the data follows the name directly. The name
  // begins 30 bytes into the local header and the compressed size stands at byte 18, hence 12
  // bytes before the name.
  const start = archive.indexOf(name) + name.length
  const size = archive.readUInt32LE(start - name.length - 12)
  return inflateRawSync(archive.subarray(start, start + size)).toString()
}
