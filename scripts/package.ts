// Makes what users get, and the archive from which installed copies update: npm run package -- [system] [--out folder]
// The settings of main/build.ts come from the environment. The last line printed is the launcher's path.
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { OWN_TARGET } from '../desktop/updates/updateFeed.ts'
import { writeArchive } from './packaging/updateArchive.ts'
import { assemble } from './packaging/assembly.ts'
import { RUNTIMES, type Target } from './packaging/packagedLibraries.ts'

const { positionals, values } = parseArgs({ allowPositionals: true, options: { out: { type: 'string' } } })
const [target = OWN_TARGET] = positionals
const out = values.out
  ? resolve(process.env.INIT_CWD ?? '', values.out)
  : join(import.meta.dirname, '..', 'build', 'packages')

try {
  if (!Object.hasOwn(RUNTIMES, target)) {
    throw new Error(`There is no package for "${target}". There are: ${Object.keys(RUNTIMES).join(', ')}.`)
  }
  const { application, launcher } = assemble(join(out, target, 'Quillbeam'), target as Target, process.env)
  if (!process.env.QUILLBEAM_FEED_URL)
    console.log('Without QUILLBEAM_FEED_URL and its key, this build will not update.')
  console.log(await writeArchive(application, target, out))
  console.log(launcher)
} catch (error) {
  console.error((error as Error).message)
  process.exit(1)
}
