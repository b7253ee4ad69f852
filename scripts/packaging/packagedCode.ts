import { hash } from 'node:crypto'
import {
  appendFileSync,
  copyFileSync,
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  writeFileSync,
} from 'node:fs'
import { stripTypeScriptTypes } from 'node:module'
import { dirname, join, relative, sep } from 'node:path'

// Our code is delivered file by file, with blanks in the place of its types: a frame's line and column are those of the
// sources, and no source maps are needed.

/** Writes what runs outside the window, and answers all its text. */
export function writeCode(root: string, destination: string, settings: NodeJS.ProcessEnv): string {
  const texts: string[] = []
  for (const file of codeFolders(root).flatMap((folder) => filesOf(root, folder))) {
    if (/(^|\/)(testing\/|tsconfig\.json$)|\.(test|d)\.tsx?$/.test(file)) continue
    const [source, target] = [join(root, file), join(destination, file)]
    mkdirSync(dirname(target), { recursive: true })
    if (!file.endsWith('.ts')) {
      copyFileSync(source, target)
      continue
    }
    const written = readFileSync(source, 'utf8')
    const typed = file === 'main/build.ts' ? withSettings(written, settings) : written
    const code = withPlainAddresses(stripTypeScriptTypes(typed), dirname(source))
    writeFileSync(target.replace(/\.ts$/, '.js'), code + releaseLine(code))
    texts.push(code)
  }
  return texts.join('\n')
}

export function writeWindow(root: string, destination: string): void {
  const folder = join('dist', 'window')
  cpSync(join(root, folder), join(destination, folder), { recursive: true })
  for (const file of filesOf(destination, folder).filter((name) => name.endsWith('.js'))) {
    appendFileSync(join(destination, file), releaseLine(readFileSync(join(destination, file), 'utf8')))
  }
}

/** Every folder that the compiler knows, but the window, which is built, and the tests. */
function codeFolders(root: string): string[] {
  const { references } = JSON.parse(readFileSync(join(root, 'tsconfig.json'), 'utf8')) as {
    references: { path: string }[]
  }
  return references.map(({ path }) => path).filter((path) => path !== 'window' && !path.endsWith('.json'))
}

function filesOf(root: string, folder: string): string[] {
  return readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(root, join(entry.parentPath, entry.name)).replaceAll(sep, '/'))
}

function withSettings(build: string, settings: NodeJS.ProcessEnv): string {
  const valueOf = (name: string): string => JSON.stringify(settings[`QUILLBEAM_${name}`] ?? '')
  if (!build.includes('PACKAGED: boolean = false'))
    throw new Error('main/build.ts no longer says whether it is packaged')
  return build
    .replace('PACKAGED: boolean = false', 'PACKAGED: boolean = true')
    .replace(/(?<=^export const (\w+): string = )''/gm, (_empty, name: string) => valueOf(name))
}

/** In imports, and in the addresses of threads and processes. */
function withPlainAddresses(code: string, folder: string): string {
  return code.replace(/(?<=['"`])([^'"`\s]+)\.ts(?=['"`])/g, (address, stem: string) =>
    /^\.\.?\//.test(address) || existsSync(join(folder, address)) ? `${stem}.js` : address,
  )
}

/** An error report names it for each frame. It follows from the text, so that the same sources give the same id. */
function releaseLine(code: string): string {
  const id = hash('sha256', code).replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-8$3-8$4-$5')
  return `\n//# releaseId=${id}\n`
}
