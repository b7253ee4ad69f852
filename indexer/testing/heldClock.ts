// Loaded before the process that reads files: its time stands still, and a minute passes at each SIGUSR2.

import { mock } from 'node:test'
import { isMainThread } from 'node:worker_threads'

if (isMainThread) {
  mock.timers.enable({ apis: ['setTimeout'] })
  process.on('SIGUSR2', () => mock.timers.tick(60_000))
}
