// Reads files as ever, and ends at the one that is called "fatal.txt".
import '../../../indexer/indexer.ts'

process.on('message', ({ path = '' }: { path?: string }) => {
  if (path.endsWith('fatal.txt')) process.exit(1)
})
