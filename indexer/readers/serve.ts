import { getHeapStatistics } from 'node:v8'
import { parentPort } from 'node:worker_threads'
import { messageOf } from '../../core/failureCodes.ts'
import type { Tasks, ThreadReply } from '../threads.ts'

/** Answers the tasks that this thread is given, one after another. */
export function serve(tasks: Tasks): void {
  parentPort?.on('message', ({ task, argument }: { task: string; argument: never }) => {
    void answer(tasks[task], argument).then((reply) => parentPort?.postMessage({ ...reply, held: held() }))
  })
}

/** What this thread holds, in bytes, whether it still needs it or not. */
function held(): number {
  const { total_heap_size, external_memory } = getHeapStatistics()
  return total_heap_size + external_memory
}

async function answer(task: Tasks[string] | undefined, argument: never): Promise<ThreadReply> {
  try {
    return { ok: true, result: await task?.(argument) }
  } catch (error) {
    return { ok: false, error: messageOf(error) }
  }
}
