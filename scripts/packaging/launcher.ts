import { spawnSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { RUNTIME_OPTIONS } from '../../desktop/updates/installation.ts'

const OPTIONS = RUNTIME_OPTIONS.join(' ')

// What a user has set for a Node.js of their own could open a debugging port in ours.
const SCRIPT = `#!/bin/sh
self=$(readlink -f "$0" 2>/dev/null) || self=$0
read -r version < "\${self%/*}/current"
folder=\${self%/*}/versions/$version
unset NODE_OPTIONS
exec "$folder/node" ${OPTIONS} "$folder/main/main.js" "$@"
`

/** Writes what users start, and answers its path. No update ever replaces it, so it does as little as it can. */
export function writeLauncher(folder: string, target: string): string {
  const isWindows = target.startsWith('win32')
  const path = join(folder, isWindows ? 'Quillbeam.exe' : 'quillbeam')
  if (isWindows) compile(path)
  else writeFileSync(path, SCRIPT, { mode: 0o755 })
  return path
}

function compile(path: string): void {
  const source = join(import.meta.dirname, 'launcher.c')
  const args = ['-mwindows', '-municode', '-Os', '-s', `-DRUNTIME_OPTIONS="${OPTIONS}"`, '-o', path, source]
  const done = spawnSync('x86_64-w64-mingw32-gcc', args, { stdio: 'inherit' })
  if (done.status !== 0) throw new Error('The launcher for Windows needs the compiler x86_64-w64-mingw32-gcc.')
}
