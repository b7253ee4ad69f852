/*
 * Checks the French sentence that each kind of failure text leads to.
 */
import { beforeEach, expect, test } from 'vitest'
import { followLanguage } from '../interfaceLanguage.ts'
import { mailReason } from './explainMailFailure.ts'

beforeEach(() => followLanguage('fr'))

// In the second row the known code wins over the status 401. Text that nothing recognises is cut,
// here from 300 characters to 160.
test.each([
  ["Error invoking remote method 'sendMail': Error: m365_429", 'Microsoft 365 a répondu 429.'],
  ['m365_401: m365_session_expiree', 'La session Microsoft a expiré — reconnectez le compte dans Réglages → Comptes.'],
  ['getaddrinfo enotfound graph', 'Microsoft 365 injoignable — vérifiez la connexion réseau.'],
  ['site_archived', 'Le chantier est archivé.'],
  ['x'.repeat(300), 'x'.repeat(160)],
])('a mail that fails with "%s": %s', (message, sentence) => {
  expect(mailReason(new Error(message))).toBe(sentence)
})
