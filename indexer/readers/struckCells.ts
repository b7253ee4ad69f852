// What a workbook tells beside the values of its cells, and the library that reads these leaves out: which cells are struck
// through, and when it was last saved.

import { utils } from '@e965/xlsx'
import { isPossibleMoment } from '../../core/dates.ts'
import type { IsoDay } from '../../core/siteRecords.ts'
import { foreignParts } from '../zipArchive.ts'
import { WORKBOOK_LIMITS } from '../sanitizeWorkbook.ts'

/** For each sheet, in their order, the struck columns of its lines. */
export function struckCells(archive: Buffer): Map<number, number[]>[] {
  const styles = textsOf(archive, /^xl\/styles\.xml$/i)[0]?.text ?? ''
  const fonts = /<fonts\b.*?<\/fonts>/s.exec(styles)?.[0].match(/<font\b[^>]*\/>|<font\b.*?<\/font>/gs) ?? []
  const formats = /<cellXfs\b.*?<\/cellXfs>/s.exec(styles)?.[0].match(/<xf\b[^>]*>/g) ?? []
  const isStruck = (font = '') => /<strike\b(?![^>]*val="(?:0|false)")/.test(font)
  const struck = formats.flatMap((format, at) => (isStruck(fonts[Number(attribute(format, 'fontId'))]) ? at : []))
  if (struck.length === 0) return []

  const parts = textsOf(archive, /^xl\/(?:workbook\.xml|_rels\/workbook\.xml\.rels|worksheets\/[^/]+\.xml)$/i)
  const textOf = (name: string) => parts.find((part) => part.name.endsWith(name))?.text ?? ''
  const links = textOf('.rels').match(/<Relationship\b[^>]*>/g) ?? []
  const targets = new Map(links.map((link) => [attribute(link, 'Id'), attribute(link, 'Target').replace(/^\//, '')]))
  const cell = new RegExp(String.raw`<c\b(?=[^>]*\ss="(?:${struck.join('|')})")[^>]*\sr="([A-Z]+\d+)"`, 'g')
  return (textOf('/workbook.xml').match(/<sheet\b[^>]*>/g) ?? []).map((sheet) => {
    const target = targets.get(attribute(sheet, 'r:id')) ?? '/'
    const cells = Array.from(textOf(target).matchAll(cell), ([, place]) => utils.decode_cell(place!))
    return new Map([...Map.groupBy(cells, ({ r }) => r)].map(([line, found]) => [line, found.map(({ c }) => c)]))
  })
}

/** The moment that a workbook gives, in UTC; undefined without a possible one. */
export function momentSaved(archive: Buffer, today: IsoDay): string | undefined {
  const written = /<dcterms:modified\b[^>]*>([^<]{10,40})</.exec(propertiesOf(archive))?.[1] ?? ''
  const moment = new Date(written)
  return isPossibleMoment(moment, new Date(`${today}T23:59`)) ? moment.toISOString().slice(0, 19) : undefined
}

/** They may be damaged where the cells are sound. */
function propertiesOf(archive: Buffer): string {
  try {
    return textsOf(archive, /^docProps\/core\.xml$/i)[0]?.text ?? ''
  } catch {
    return ''
  }
}

function textsOf(archive: Buffer, wanted: RegExp): { name: string; text: string }[] {
  return foreignParts(archive, wanted, WORKBOOK_LIMITS).map(({ name, data }) => {
    return { name, text: Buffer.from(data.buffer, data.byteOffset, data.length).toString() }
  })
}

function attribute(tag: string, name: string): string {
  return new RegExp(String.raw`\s${name}="([^"]*)"`).exec(tag)?.[1] ?? ''
}
