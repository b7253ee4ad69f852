/*
 * Runs the credit envelope over pairs of balance and key allowance, to settle which one limits the
 * spending and which reading is named as missing.
 */
import { expect, test } from 'vitest'
import { envelope } from './reviewActivation.ts'

// At 5 and 5 the balance is the bound, because the key's cap must be strictly lower to win.
test.each([
  // balance, left under the key's cap, key read
  [20, 5, true, { amount: 5, bound: 'key-limit', complete: true }],
  [5, 5, true, { amount: 5, bound: 'balance', complete: true }],
  [0, null, true, { amount: 0, bound: 'balance', complete: true }],
  [20, null, false, { amount: 20, bound: 'balance', complete: false, missing: 'key' }],
  [null, 5, true, { amount: 5, bound: 'key-limit', complete: false, missing: 'balance' }],
  [null, null, true, undefined],
])('a balance of %s and %s under the key’s cap', (balance, keyRemaining, readKey, credit) => {
  const reading = {
    balance,
    keyRemaining,
    readKey,
    readBalance: balance !== null,
    keyLimit: null,
    keyUsage: null,
    readAt: '',
  }
  expect(envelope(reading)).toEqual(credit)
})
