/*
 * Checks the finished mailto address by parsing it back, for the encoding of its texts and for the
 * separator between recipients on each platform.
 */
import { expect, test } from 'vitest'
import { mailAddress } from './mailtoAddress.ts'

test('whatever a mail says fits into its address', () => {
  const mail = {
    to: 'a@roux.example, b@roux.example',
    subject: 'Relance & suite ?',
    body: 'Bonjour 👷,\n« cage C \ud83d… »',
  }
  const address = mailAddress(mail, 'linux')
  expect(address).toMatch(/^mailto:a%40roux\.example%2C%20b%40roux\.example\?subject=Relance%20%26%20suite%20%3F&body=/)
  expect(new URL(address).searchParams.get('body')).toBe('Bonjour 👷,\n« cage C \ufffd… »')
})

test.each([
  ['win32', 'a@roux.example; b@roux.example'],
  ['darwin', 'a@roux.example, b@roux.example'],
  ['linux', 'a@roux.example, b@roux.example'],
])('the mail programs of %s find the readers of "%s"', (platform, readers) => {
  // The trailing comma leaves an empty recipient, which must vanish.
  const { pathname } = new URL(mailAddress({ to: 'a@roux.example,b@roux.example,', subject: '', body: '' }, platform))
  expect(decodeURIComponent(pathname)).toBe(readers)
})
