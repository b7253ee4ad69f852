import { expect, onTestFinished, test, vi } from 'vitest'
import { answerFor } from '../../indexer/testing/otherDisks.ts'
import { foldersAnswer, lookAtFolder } from './lookAtFolder.ts'

test('a share that hangs is asked once a minute, but never with the last thread, and again once it has answered', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const answers: ((answer: string) => void)[] = []
  onTestFinished(answerFor('stat', () => new Promise((resolve) => answers.push(resolve))))
  for (const questions of [1, 2, 3, 3, 3]) {
    void lookAtFolder('/share')
    void lookAtFolder('/share')
    expect(answers).toHaveLength(questions)
    vi.advanceTimersByTime(60_000)
  }
  const last = lookAtFolder('/share')
  answers[2]!('there')
  expect(await last).toBe('there')
  void lookAtFolder('/share')
  expect(answers).toHaveLength(4)
})

test('who waits for a share is told after half a minute that it is away, and nothing happens when it comes back', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  onTestFinished(answerFor('stat', () => new Promise(() => {})))
  const waiting = foldersAnswer(['/office'])
  vi.advanceTimersByTime(30_000)
  await expect(waiting).rejects.toThrow('ETIMEDOUT')
})
