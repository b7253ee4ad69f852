// Measures what a user waits for and prints it beside what it is held against. Every other file of this folder is a
// measure with its `run`; names on the command line choose among them.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { requireKnown } from '../scripts/requireKnownName.ts'

const names = readdirSync(import.meta.dirname)
  .filter((file) => file.endsWith('.ts') && file !== 'bench.ts')
  .map((file) => file.replace(/\.ts$/, ''))
  .toSorted()
const chosen = process.argv.slice(2)
requireKnown(chosen, names, 'measure')

for (const name of names) {
  if (chosen.length > 0 && !chosen.includes(name)) continue
  const { run } = (await import(join(import.meta.dirname, `${name}.ts`))) as { run: () => unknown }
  await run()
}
