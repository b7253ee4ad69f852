import { expect, test } from 'vitest'
import { isCurrentState } from './siteState.ts'

test('only a document of this version is read', () => {
  expect([{ version: 3 }, { version: '3' }, {}, [], null].map(isCurrentState)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
})
