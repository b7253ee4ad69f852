// Reads files as ever, and ends at the one that is called "fatal.txt", and at others while a "….fatal" lies beside them.
import { existsSync } from 'node:fs'
import '../../../indexer/indexer.ts'

process.on('message', ({ path = '' }: { path?: string }) => {
  if (path.endsWith('fatal.txt') || existsSync(`${path}.fatal`)) process.exit(1)
})
