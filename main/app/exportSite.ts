import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import type { Base } from './database.ts'

// The file to which a site is exported: its entry and its document as indented JSON. It is written record by record, for
// a large site fits no single text.

/** What the file will say, as it stands now. The text itself is made while it is written. */
export function siteArchive(base: Base, site: CatalogEntry): Iterable<string> {
  const state = base.getDoc<Record<string, unknown>>('state', site.id)
  return archiveText(site, state)
}

function* archiveText(site: CatalogEntry, state: Record<string, unknown> | null): Generator<string> {
  yield `{\n  "format": "quillbeam-archive-v1",\n  "site": ${indented(site, 1)},\n  "state": `
  if (!state) return yield 'null\n}'
  let separator = '{'
  for (const [name, value] of Object.entries(state)) {
    yield `${separator}\n    ${JSON.stringify(name)}: `
    yield* Array.isArray(value) ? listText(value) : [indented(value, 2)]
    separator = ','
  }
  yield '\n  }\n}'
}

function* listText(items: unknown[]): Generator<string> {
  if (items.length === 0) return yield '[]'
  let separator = '['
  for (const item of items) {
    yield `${separator}\n      ${indented(item, 3)}`
    separator = ','
  }
  yield '\n    ]'
}

/** JSON as it stands that deep inside the file. Texts hold no line feed of their own there. */
function indented(value: unknown, depth: number): string {
  return JSON.stringify(value, null, 2).replaceAll('\n', `\n${'  '.repeat(depth)}`)
}
