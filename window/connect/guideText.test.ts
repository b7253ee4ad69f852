import { expect, test } from 'vitest'
import { GUIDE_ERRORS } from '../../core/guides/connectionErrors.ts'
import { guideFor, GUIDES } from '../../core/guides/guides.ts'
import { guides, guideTexts } from '../../locales/guides.ts'
import { LITERACY_KEYS, LITERACY_MEASUREMENTS } from '../settings/modelMistakes.ts'
import { guideFailureText } from './guideText.ts'

test('every text that a guide, a failure or the note names is written, and none is written in vain', () => {
  const all = JSON.stringify([GUIDES, GUIDE_ERRORS, LITERACY_KEYS, LITERACY_MEASUREMENTS])
  const named = new Set(all.match(/(?<=")[a-z]+(?:\.\w+)+(?=")/g))
  expect([...named].toSorted()).toEqual(Object.keys(guides).toSorted())
})

test('every guide ends where the key is tried, and only providers have one', () => {
  const ends = Object.values(GUIDES).map(({ steps }) => `${steps.at(-1)?.number} ${steps.at(-1)?.id}`)
  expect(ends).toEqual(['05 test', '05 test', '03 test', '03 test', '02 test'])
  expect([guideFor('openrouter'), guideFor('constructor')]).toEqual([undefined, undefined])
})

test('a failure is told with its provider and its status', () => {
  expect(guideFailureText(new Error('model_upstream_503'), 'azure', guideTexts.en)).toMatch(
    /^Azure OpenAI answered with a service error \(code 503\)/,
  )
})
