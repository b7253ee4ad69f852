/*
 * Checks that deliveryOf reads how far a reminder has come from the opening of its result, in
 * French and English.
 */
import { expect, test } from 'vitest'
import { deliveryOf } from './reminderDelivery.ts'

test.each([
  ['Brouillon ouvert dans votre messagerie pour Moussa — RL-01', 'handed-over'],
  ['Sending to Moussa from jeanne@morel.example…', 'sending'],
  ['Envoyée à Moussa — RL-01', 'sent'],
  ['Sent to Moussa — RL-01', 'sent'],
])('"%s" tells that a reminder is %s', (result, delivery) => expect(deliveryOf({ result })).toBe(delivery))
