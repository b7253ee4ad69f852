// Writes workbooks of one sheet.

import { zip } from './zipArchive.ts'

export { zip, type ZipEntry } from './zipArchive.ts'

type CellValue = string | number | boolean | null | undefined

interface WorkbookDescription {
  sheet: string
  columns: { header: string; width?: number }[]
  /**
   * A value's column is its index in the row alone, so a row may be shorter or longer than the
   * columns.
   */
  rows: CellValue[][]
}

/**
 * The index of the bold format in the cellXfs of STYLES, counted from 0. The two must change
 * together.
 */
const HEADER_STYLE = 1

export function writeWorkbook({ sheet, columns, rows }: WorkbookDescription): Buffer {
  // Columns count from 1 in the file. A width that is missing or 0 gives an empty string, which
  // keeps the index of the others right.
  const widths = columns.map(({ width }, index) =>
    width ? `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>` : '',
  )
  const lines = [columns.map(({ header }) => header), ...rows].map((values, line) => {
    const cells = values.map((value, column) =>
      cellXml(`${columnLetters(column)}${line + 1}`, value, line === 0 ? HEADER_STYLE : 0),
    )
    return `<row r="${line + 1}">${cells.join('')}</row>`
  })
  // The format wants at least one col inside cols, so the whole element goes when no column has a
  // width. It has to stand before sheetData.
  const cols = widths.some(Boolean) ? `<cols>${widths.join('')}</cols>` : ''

  return zip(
    Object.entries({
      '[Content_Types].xml': CONTENT_TYPES,
      '_rels/.rels': relationships([['officeDocument', 'xl/workbook.xml']]),
      'xl/workbook.xml':
        `<workbook xmlns="${MAIN}" xmlns:r="${OFFICE}/relationships"><sheets>` +
        `<sheet name="${encodeXml(sheetName(sheet))}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
      'xl/_rels/workbook.xml.rels': relationships([
        ['worksheet', 'worksheets/sheet1.xml'],
        ['styles', 'styles.xml'],
      ]),
      'xl/styles.xml': STYLES,
      'xl/worksheets/sheet1.xml': `<worksheet xmlns="${MAIN}">${cols}<sheetData>${lines.join('')}</sheetData></worksheet>`,
    }).map(([name, xml]) => ({ name, data: Buffer.from(DECLARATION + xml) })),
  )
}

/** An absent or empty value makes no cell at all. */
export function cellXml(reference: string, value: CellValue, style = 0): string {
  // Compared strictly, because 0 and false are values and must still make a cell.
  if (value === undefined || value === null || value === '') return ''
  const opening = `<c r="${reference}"${style ? ` s="${style}"` : ''}`
  // NaN and the infinities have no numeric form in a cell, so they fall through to the last line
  // and are written as text.
  if (typeof value === 'number' && Number.isFinite(value)) return `${opening}><v>${value}</v></c>`
  if (typeof value === 'boolean') return `${opening} t="b"><v>${value ? 1 : 0}</v></c>`
  // The text stands in the cell itself, which spares the archive a part for shared strings.
  // Without xml:space, spaces at either end could be lost.
  return `${opening} t="inlineStr"><is><t xml:space="preserve">${encodeXml(String(value))}</t></is></c>`
}

/** 0 is A, 25 is Z, 26 is AA. */
export function columnLetters(index: number): string {
  const last = String.fromCharCode(65 + (index % 26))
  // No letter stands for zero, hence the minus 1. For 702 the last letter is A and the rest is 27
  // - 1 = 26, which gives AA, so AAA.
  return index < 26 ? last : columnLetters(Math.floor(index / 26) - 1) + last
}

/** Leaves out what no XML may hold. Text copied from a PDF carries U+FFFE where a word was divided. */
export function encodeXml(text: string): string {
  // The ampersand goes first: done later, it would turn the &lt; just written into &amp;lt;.
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replace(/[\p{Cc}\ufffe\uffff]/gu, (sign) => ('\t\n\r'.includes(sign) ? sign : ''))
}

/** A name that spreadsheet programs accept: no more than 31 characters, none of [ ] : * ? / \ */
export function sheetName(text: string): string {
  const name = text
    .replace(/[[\]:*?/\\]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  // Spreading cuts between code points, so an emoji is never split in half. The cut may leave a
  // space at the end, hence the second trim, and a name with nothing left becomes Feuil1.
  return [...name].slice(0, 31).join('').trim() || 'Feuil1'
}

const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006'
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006'
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/**
 * Ids follow the order of the list. The worksheet must stay first for the workbook, since
 * xl/workbook.xml asks for its sheet as rId1.
 */
function relationships(targets: [type: string, target: string][]): string {
  const links = targets.map(
    ([type, target], index) =>
      `<Relationship Id="rId${index + 1}" Type="${OFFICE}/relationships/${type}" Target="${target}"/>`,
  )
  return `<Relationships xmlns="${PACKAGE}/relationships">${links.join('')}</Relationships>`
}

/**
 * Built while the module loads, so PACKAGE and SPREADSHEET must be declared above it. The part
 * names here must match those that writeWorkbook puts into the archive, with a slash in front.
 */
const CONTENT_TYPES =
  `<Types xmlns="${PACKAGE}/content-types">` +
  '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>' +
  '<Default Extension="xml" ContentType="application/xml"/>' +
  `<Override PartName="/xl/workbook.xml" ContentType="${SPREADSHEET}.sheet.main+xml"/>` +
  `<Override PartName="/xl/worksheets/sheet1.xml" ContentType="${SPREADSHEET}.worksheet+xml"/>` +
  `<Override PartName="/xl/styles.xml" ContentType="${SPREADSHEET}.styles+xml"/></Types>`

// Two styles: 0 is plain, 1 is the bold one of the header.
const STYLES =
  `<styleSheet xmlns="${MAIN}">` +
  '<fonts count="2"><font><sz val="11"/><name val="Calibri"/></font>' +
  '<font><b/><sz val="11"/><name val="Calibri"/></font></fonts>' +
  '<fills count="2"><fill><patternFill patternType="none"/></fill>' +
  '<fill><patternFill patternType="gray125"/></fill></fills>' +
  '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>' +
  '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>' +
  '<cellXfs count="2"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/>' +
  '<xf numFmtId="0" fontId="1" fillId="0" borderId="0" xfId="0" applyFont="1"/></cellXfs>' +
  '<cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>'
