/*
 * Holds the guide texts to the data that names them, key for key, and checks that a failure's
 * sentence carries provider and status.
 */
import { expect, test } from 'vitest'
import { GUIDE_ERRORS } from '../../core/guides/connectionErrors.ts'
import { GUIDES } from '../../core/guides/guides.ts'
import { guides, guideTexts } from '../../locales/guides.ts'
import { LITERACY_KEYS, LITERACY_MEASUREMENTS } from '../settings/modelMistakes.ts'
import { guideFailureText } from './guideText.ts'

test('every text that a guide, a failure or the note names is written, and none is written in vain', () => {
  const all = JSON.stringify([GUIDES, GUIDE_ERRORS, LITERACY_KEYS, LITERACY_MEASUREMENTS])
  // Keys are found as quoted, dotted names such as "a.b"; the lookarounds leave the quotes out of
  // the match.
  const named = new Set(all.match(/(?<=")[a-z]+(?:\.\w+)+(?=")/g))
  expect([...named].toSorted()).toEqual(Object.keys(guides).toSorted())
})

test('a failure is told with its provider and its status', () => {
  expect(guideFailureText(new Error('model_upstream_503'), 'azure', guideTexts.en)).toMatch(
    /^Azure OpenAI answered with a service error \(code 503\)/,
  )
})
