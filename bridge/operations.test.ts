/*
 * Searches the source text of the declarations, because parameter types are gone at run time, for
 * requests that can carry a path, directly or inside a record. Each needs a `paths` rule, and
 * `'handler'` counts as one.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { type RequestName, requests } from './operations.ts'

const PATH = /\b(?:path|paths|dir|folder|file|files|attachments|\w+Path)\??: /

const read = (file: string): string => readFileSync(new URL(file, import.meta.url), 'utf8')

/** The records of the bridge that have a path among their members. */
const carriers = [...read('bridgeRecords.ts').matchAll(/^export interface (\w+)[^{]*\{(.*?)^\}/gms)]
  .filter(([, , members = '']) => PATH.test(members))
  .map(([, name]) => name)

/** Each request with its parameters as they are declared. */
const declared = [...read('operations.ts').matchAll(/^ {2}(\w+):[^(]*(?:\('[^)]*\))?\s*<\s*\((.*?)\) =>/gms)]

test('every request that takes a path says who checks it', () => {
  // A declaration that the pattern failed to match would escape the check below unnoticed, so the
  // names found must equal the real ones, in order.
  expect(declared.map(([, name]) => name)).toEqual(Object.keys(requests))
  const takesPath = new RegExp(`${PATH.source}|: (?:${carriers.join('|')})\\b`)
  const unchecked = declared.filter(([, name, parameters = '']) => {
    return takesPath.test(parameters) && !requests[name as RequestName].paths
  })
  expect(unchecked.map(([, name]) => name)).toEqual([])
})
