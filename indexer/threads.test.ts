import { expect, test } from 'vitest'
import { Threads } from './threads.ts'

const SCRIPT = `import { threadId } from 'node:worker_threads'
  import { serve } from '${new URL('./readers/serve.ts', import.meta.url).href}'
  const kept = []
  serve({ keep: (megabytes) => (kept.push(Buffer.alloc(megabytes * 1024 * 1024)), threadId) })`

test('a thread goes on to the next task until it holds too much', async () => {
  const threads = new Threads<{ keep: (megabytes: number) => number }>(
    new URL(`data:text/javascript,${encodeURIComponent(SCRIPT)}`),
    { most: 1, seconds: 60, keptMegabytes: 200 },
  )
  const first = await threads.run('keep', 1)
  expect(await threads.run('keep', 300)).toBe(first)
  expect(await threads.run('keep', 300)).not.toBe(first)
})
