// The process that turns files into text, away from the main part: whatever a file does to it, the application lives.

import { messageOf } from '../core/failureCodes.ts'
import { listFiles } from './listFiles.ts'
import { readFileEntry } from './readSiteFile.ts'
import type { IndexerDiagnostic, IndexerReply, IndexerRequest, IndexerResults, IndexerTask } from './indexerTasks.ts'
import { readLocally } from './ocr.ts'
import { pagesForModel, pagesImages } from './scanPages.ts'

process.on('message', (request: IndexerRequest) => {
  void answer(request).then(send)
})
process.on('uncaughtException', endWithDiagnostic)
process.on('unhandledRejection', endWithDiagnostic)
// The application has gone, and its threads would keep this process alive.
process.on('disconnect', () => process.exit())

async function answer(request: IndexerRequest): Promise<IndexerReply> {
  try {
    return { id: request.id, ok: true, result: await perform(request) }
  } catch (error) {
    return { id: request.id, ok: false, error: messageOf(error) }
  }
}

function perform(task: IndexerTask): Promise<IndexerResults[IndexerTask['type']]> {
  switch (task.type) {
    case 'read':
      return readFileEntry(task.path, task.language)
    case 'list':
      return listFiles(task.dir)
    case 'pages':
      return (task.forModel ? pagesForModel : pagesImages)(task.path, task.maxPages)
    case 'ocr':
      return readLocally(task.images, task.language, task.langPath)
  }
}

function endWithDiagnostic(thrown: unknown): void {
  const error = thrown instanceof Error ? thrown : new Error(String(thrown), { cause: thrown })
  send({
    type: 'diagnostic',
    name: error.name,
    message: error.message,
    ...(thrown instanceof Error && error.stack && { stack: error.stack }),
    handled: false,
  })
  // The message needs a moment to leave.
  setTimeout(() => process.exit(1), 50)
}

function send(message: IndexerReply | IndexerDiagnostic): void {
  if (process.connected) process.send?.(message)
}
