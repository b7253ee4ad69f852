// Measures what a user waits for and prints it beside what it is held against. Every file of this folder that exports
// `run` takes part; names on the command line choose among them.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'

const chosen = process.argv.slice(2)

for (const file of readdirSync(import.meta.dirname).sort()) {
  const name = file.replace(/\.ts$/, '')
  if (name === file || name === 'bench' || (chosen.length > 0 && !chosen.includes(name))) continue
  const { run } = (await import(join(import.meta.dirname, file))) as { run?: () => unknown }
  await run?.()
}
