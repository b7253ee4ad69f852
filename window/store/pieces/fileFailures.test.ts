/*
 * Holds failureWords to its exact French wording for the application's own codes, for messages of
 * libraries and for errors of the system.
 */
import { expect, test } from 'vitest'
import { failureWords } from './fileFailures.ts'

// A reason may say more than its code: the HEIC row has a detail after the colon and the EACCES
// row a path. The whole result is compared, so neither may slip into the words.
test.each([
  ['pdf_password', 'protégé par un mot de passe'],
  ['docx_not_a_zip', 'autre format que son nom ne l’annonce, ou protégé par un mot de passe'],
  ['xlsx_zip_corrupt', 'endommagé'],
  ['heic_decode_failed: no tool', 'endommagé'],
  ['xlsx_too_large', 'trop volumineux une fois ouvert'],
  ['Worker terminated due to reaching memory limit: JS heap out of memory', 'trop volumineux une fois ouvert'],
  ['heic_unsupported_platform', 'format non lisible sur ce poste'],
  ['reading_timeout', 'lecture abandonnée, trop longue'],
  ["EACCES: permission denied, open '/mnt/Parc/plan.pdf'", 'accès refusé'],
  ['surveillance_refusee', 'surveillance impossible'],
  ['Unsupported file type!', 'autre format que son nom ne l’annonce, ou protégé par un mot de passe'],
  ['EIO: i/o error, read', 'disque ou réseau indisponible'],
  ["Cannot read properties of undefined (reading 'length')", 'contenu inattendu ou endommagé'],
])('%s is worded', (reason, words) => {
  expect(failureWords(reason)).toBe(words)
})
