import { expect, test } from 'vitest'
import { isUncertainFailure } from './providerFailures.ts'

test('the causes of a failure are followed, and not in circles', () => {
  const circle = new Error('a', { cause: new Error('b') })
  ;(circle.cause as Error).cause = circle
  const reset = new Error('a', { cause: Object.assign(new Error('b'), { code: 'econnreset' }) })
  expect([circle, reset, new SyntaxError('a', { cause: reset })].map(isUncertainFailure)).toEqual([false, true, false])
})
