import { type ChildProcess, fork } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import type { IndexerDiagnostic, IndexerReply, IndexerResults, IndexerTask } from '../indexerTasks.ts'

/** The process that reads files, as the main part starts it. */
export interface IndexerProcess {
  child: ChildProcess
  diagnostics: IndexerDiagnostic[]
  ask<T extends IndexerTask>(task: T): Promise<IndexerResults[T['type']]>
  stop(): void
}

/** `conditions` are modules of this folder that change the world which the process lives in. */
export function startIndexer(...conditions: ('heldClock' | 'cloudFiles')[]): IndexerProcess {
  const child = fork(fileURLToPath(new URL('../indexer.ts', import.meta.url)), {
    serialization: 'advanced',
    execArgv: [
      '--no-warnings',
      ...conditions.map((name) => `--import=${new URL(`./${name}.ts`, import.meta.url).href}`),
    ],
  })
  const waiting = new Map<number, (reply: IndexerReply) => void>()
  const diagnostics: IndexerDiagnostic[] = []
  let last = 0
  child.on('message', (message: IndexerReply | IndexerDiagnostic) => {
    if ('type' in message) diagnostics.push(message)
    else waiting.get(message.id)?.(message)
  })
  return {
    child,
    diagnostics,
    async ask(task) {
      const id = ++last
      const reply = await new Promise<IndexerReply>((resolve) => {
        waiting.set(id, resolve)
        child.send({ id, ...task })
      })
      waiting.delete(id)
      if (!reply.ok) throw new Error(reply.error)
      return reply.result as never
    },
    stop: () => void child.kill(),
  }
}
