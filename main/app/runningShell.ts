import type { Shell } from '../../desktop/shell.ts'

// The shell that this process runs on. The start sets it once; whoever needs a dialog, a folder or the key store asks here.

let running: Shell | null = null

export function setShell(next: Shell): void {
  running = next
}

export function shell(): Shell {
  if (!running) throw new Error('The shell has not started')
  return running
}
