import { type ChildProcess, fork } from 'node:child_process'

/**
 * Left to itself, the C library of Linux keeps a heap for each thread and ever larger blocks in it, which it does not give
 * back: a process that works through large files grows by all that it has ever held.
 */
const THRIFTY = { MALLOC_ARENA_MAX: '2', MALLOC_MMAP_THRESHOLD_: '262144' }

/** Starts a process of our own. `compiled` is the folder where it keeps its code for the next start. */
export function startService(file: string, compiled: string): ChildProcess {
  return fork(file, {
    serialization: 'advanced',
    execArgv: ['--disable-warning=ExperimentalWarning'],
    env: { ...THRIFTY, NODE_COMPILE_CACHE: compiled, ...process.env },
  })
}
