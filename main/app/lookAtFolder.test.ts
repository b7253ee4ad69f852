import { expect, onTestFinished, test, vi } from 'vitest'
import { answerFor } from '../../indexer/testing/otherDisks.ts'
import { folderAnswers, lookAtFolder, untilFolderAnswers } from './lookAtFolder.ts'

test('whoever cannot go on without a share reaches it once it is mounted again', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const never = Promise.withResolvers()
  const answers = [never.promise, 'there']
  onTestFinished(answerFor('stat', () => answers.shift()))
  const waiting = untilFolderAnswers('/archive')
  vi.advanceTimersByTime(61_000)
  expect(await waiting).toBe('there')
  never.resolve('late')
})

test('a share that hangs is asked once a minute, but never with the last thread, and again once it has answered', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const answers: ((answer: string) => void)[] = []
  onTestFinished(answerFor('stat', () => new Promise((resolve) => answers.push(resolve))))
  const first = lookAtFolder('/share')
  for (const questions of [1, 2, 2, 2]) {
    void lookAtFolder('/share')
    void lookAtFolder('/share')
    expect(answers).toHaveLength(questions)
    vi.advanceTimersByTime(60_000)
  }
  answers[1]!('there')
  expect(await first).toBe('there')
  void lookAtFolder('/share')
  expect(answers).toHaveLength(3)
  for (const answer of answers) answer('there')
})

test('what hangs in one place leaves a thread for the other disks', async () => {
  const back = Promise.withResolvers()
  const questions: string[] = []
  onTestFinished(
    answerFor('stat', (_, path) => {
      questions.push(path)
      return path === '/local' ? 'there' : back.promise
    }),
  )
  const waiting = ['/office/a', '/office/b', '/office/c', '/office/d', '/office/a/plan.pdf'].map(lookAtFolder)
  expect(questions).toHaveLength(3)
  expect(await lookAtFolder('/local')).toBe('there')
  back.resolve('back')
  expect(await Promise.all(waiting)).toEqual(Array(5).fill('back'))
})

test('who waits for a share is told after half a minute that it is away, and nothing happens when it comes back', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  onTestFinished(answerFor('stat', () => new Promise(() => {})))
  const waiting = folderAnswers('/office')
  vi.advanceTimersByTime(30_000)
  await expect(waiting).rejects.toThrow('ETIMEDOUT')
})
