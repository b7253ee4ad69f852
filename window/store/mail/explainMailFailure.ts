import { codeIn, type FailureCode, forCode, statusIn } from '../../../core/failureCodes.ts'
import { failureText } from '../bridge.ts'
import { plainSentence } from '../explainFailure.ts'
import { t } from '../interfaceLanguage.ts'

const REASONS = {
  m365_non_connecte: 'notConnected',
  m365_session_expiree: 'sessionExpired',
  m365_acces_refuse: 'sessionExpired',
  m365_autre_compte: 'otherAccount',
  m365_boite_pleine: 'mailboxFull',
  m365_sans_boite: 'noMailbox',
  m365_dossier_supprime: 'folderDeleted',
  m365_trop_de_requetes: 'throttled',
  m365_delai: 'timeout',
  piece_jointe_trop_lourde: 'attachmentTooHeavy',
  message_trop_long: 'tooLong',
  chemin_non_autorise: 'attachmentOutside',
  m365_coupe: 'unreachable',
  m365_non_enregistre: 'notRegistered',
  coffre_indisponible: 'noKeyStore',
  dossier_absent: 'folderAway',
  m365_message_non_releve: 'messageLeft',
  m365_releve_interrompu: 'interrupted',
  m365_lien_etranger: 'strangeAnswer',
  m365_redirection_refusee: 'strangeAnswer',
  m365_reponse_illisible: 'strangeAnswer',
} as const satisfies Partial<Record<FailureCode, string>>

/** What the sign-in's library, the network and the disk say. */
const FOREIGN_REASONS = [
  [/invalid_grant|interaction_required|no_tokens_found/i, 'sessionExpired'],
  [/fetch failed|ECONNREFUSED|ENOTFOUND|network_error/i, 'unreachable'],
  [/^E(?:NOSPC|ACCES|PERM|ROFS|NOENT|NOTDIR)\b/, 'diskRefused'],
] as const

/** Why a mail or the mailbox failed, in the user's words. */
export function mailReason(error: unknown): string {
  const text = failureText(error)
  const reason = reasonKey(error)
  if (reason) return t(`store.mailReason.${reason}`)
  const status = statusIn(text)
  return status ? t('store.mailReason.answered', { status }) : (plainSentence(text) ?? text.slice(0, 160))
}

/** Which of the reasons it is that have a sentence of their own. */
export function reasonKey(error: unknown) {
  const text = failureText(error)
  return forCode(REASONS, text) ?? FOREIGN_REASONS.find(([pattern]) => pattern.test(text))?.[1]
}

/** The fetch went through, but for a message that the mailbox did not hand over. */
export function isIncomplete(error: unknown): boolean {
  return codeIn(failureText(error)) === 'm365_message_non_releve'
}
