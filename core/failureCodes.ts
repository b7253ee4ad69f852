// A failure travels as a code, and the window turns it into a sentence: `failure.<code>` in the texts, or one that fits
// the place better. Every code stands here once. What carries none is reduced to one of seven classes, so that no
// message of a foreign system, and nothing that it may quote, gets further than the journal.

/** Fails with a code: `refuse('site_busy')`. What it is about may follow: `refuse(`action_soldee:${ref}`)`. */
export function refuse(code: ThrownCode, options?: ErrorOptions): never {
  throw failureOf(code, options, refuse)
}

/** The same failure, for a promise or a caller that throws it later. */
export function failureOf(code: ThrownCode, options?: ErrorOptions, above: unknown = failureOf): Error {
  const failure = new Error(code, options)
  // Reports of errors are told apart by the place that refused, which is not here.
  ;(Error as { captureStackTrace?(error: Error, above: unknown): void }).captureStackTrace?.(failure, above)
  return failure
}

/** A code as it is thrown: with what it is about, or with the status that an outside service answered. */
export type ThrownCode = Named | `${Named}:${string}`
type Named = FailureCode | `${'m365' | 'model_upstream'}_${number}`

export type FailureCode = OwnCode | (typeof OTHER_CODES)[number]

/** The code that a message carries, wherever it stands in it: "Error: site_busy", "action_soldee:A-101". */
export function codeIn(message?: string | null): FailureCode | undefined {
  // A code of a single word is one only where it begins the message; part of a path never is.
  const words: string[] = (message ?? '').trim().match(/^\w+(?=:|$)|(?<![\w/\\])[a-z][a-z\d]*(?:_[a-z\d]+)+/g) ?? []
  // A service's bare status says the least: "m365_401: m365_session_expiree".
  return words.find(isFailureCode) ?? words.map((word) => word.replace(/_\d+$/, '')).find(isFailureCode)
}

/** What a table says of the code that a message carries. */
export function forCode<Words>(table: Partial<Record<FailureCode, Words>>, message: string): Words | undefined {
  const code = codeIn(message)
  return code && table[code]
}

/** The status with which a model's provider or Microsoft 365 refused. */
export function statusIn(message: string): string | undefined {
  return /(?:model_upstream|m365)_(\d{3})/i.exec(message)?.[1]
}

/** The failure classes. */
export const CODES = ['auth', 'network', 'timeout', 'rate_limit', 'configuration', 'filesystem', 'unknown'] as const
type FailureClass = (typeof CODES)[number]

/** The codes that may be reported as they stand: a closed list. */
export const OWN_CODES = [
  'app_closing',
  'archive_export_outside_dossier',
  'aucun_traitement_modifie',
  'audio_conversion_impossible',
  'audio_format_invalide',
  'audio_trop_lourd',
  'azure_openai_not_configured',
  'chemin_non_autorise',
  'cle_illisible',
  'cle_refusee',
  'coffre_indisponible',
  'cr_introuvable',
  'database_recovery_copy_changed',
  'database_recovery_manifest_invalid',
  'database_recovery_not_regular',
  'database_recovery_pending',
  'database_recovery_source_changed',
  'database_recovery_source_missing',
  'database_version_unsupported',
  'desk_busy',
  'extraction_unrepairable',
  'fournisseur_inconnu',
  'heic_decode_failed',
  'heic_unsupported_platform',
  'indexer_stopped',
  'ipc_sender_invalid',
  'm365_acces_refuse',
  'm365_autre_compte',
  'm365_delai',
  'm365_lien_etranger',
  'm365_non_connecte',
  'm365_redirection_refusee',
  'm365_session_expiree',
  'm365_trop_de_requetes',
  'micro_refuse',
  'model_budget_exceeded',
  'model_empty_response',
  'model_not_configured',
  'model_truncated',
  'model_upstream_429',
  'modele_de_decision',
  'modele_non_pris_en_charge',
  'native_required',
  'no_model',
  'pdf_delai',
  'piece_jointe_trop_lourde',
  'point_de_terminaison_invalide',
  'point_de_terminaison_non_chiffre',
  'question_vide',
  'redirection_refusee',
  'requete_invalide',
  'shutdown_busy',
  'shutdown_timeout',
  'site_archived',
  'site_busy',
  'site_conflict',
  'site_unknown',
  'source_changed',
  'source_unavailable',
  'state_save_failed',
  'state_version_unsupported',
  'telemetry_not_started',
  'traitement_local_uniquement',
  'transcription_non_configuree',
  'transport_sans_decisions',
  'tutorial_required',
  'usage_archive_version',
  'usage_clock_invalid',
  'usage_history_expired',
  'usage_month_required',
  'worksheet_incomplete',
  'worksheet_too_long',
  'worksheet_unrepairable',
  'xlsx_no_workbook',
  'xlsx_not_a_zip',
  'xlsx_too_large',
  'xlsx_zip_corrupt',
  'xlsx_zip_duplicate_part',
  'xlsx_zip_method_unsupported',
  'xlsx_zip64_unsupported',
] as const
export type OwnCode = (typeof OWN_CODES)[number]

/** The codes that stay on this machine. */
const OTHER_CODES = [
  'action_existante',
  'action_soldee',
  'action_unknown',
  'annule',
  'aucune_proposition',
  'autorisation_perimee',
  'bridge_closed',
  'bridge_unreadable',
  'browser_missing',
  'browser_silent',
  'chantier_inconnu',
  'cle_absente',
  'compte_rendu_inconnu',
  'configuration_inconnue',
  'connexion_absente',
  'connexion_inconnue',
  'connexion_modifiee',
  'connexion_non_enregistree',
  'database_recovery_failed',
  'delai_depasse',
  'deploiements_non_listes',
  'dialog_unavailable',
  'docx_not_a_zip',
  'docx_too_large',
  'docx_zip_corrupt',
  'docx_zip_duplicate_part',
  'docx_zip_method_unsupported',
  'docx_zip64_unsupported',
  'dossier_absent',
  'echange_incertain',
  'echange_refuse',
  'echeance_inchangee',
  'envoi_incertain',
  'etat_inattendu',
  'fichier_trop_lourd',
  'fournisseur_ambigu',
  'fournisseur_incoherent',
  'hors_sujet',
  'identite_immuable',
  'interrupted',
  'invalid_request',
  'judge_invalid_answer',
  'm365',
  'm365_boite_pleine',
  'm365_coupe',
  'm365_dossier_supprime',
  'm365_message_non_releve',
  'm365_non_enregistre',
  'm365_releve_interrompu',
  'm365_reponse_illisible',
  'm365_sans_boite',
  'message_chiffre',
  'message_trop_long',
  'model_aborted',
  'model_timeout',
  'model_upstream',
  'modele_introuvable',
  'navigateur',
  'no_model_configured',
  'pdf_damaged',
  'pdf_page_too_large',
  'pdf_password',
  'pdf_too_large',
  'profil_inconnu',
  'proposition_perimee',
  'proposition_sur_actif',
  'reader_stopped',
  'reading_memory',
  'reading_timeout',
  'reponse_inattendue',
  'review_stopped',
  'revision_epuisee',
  'revision_manquante',
  'revision_perimee',
  'routage_illisible',
  'sans_code',
  'site_unsupported',
  'state_incomplete',
  'surveillance_refusee',
  'traitement_eteint',
  'traitement_inconnu',
  'traitement_non_active',
  'traitement_non_configure',
  'traitement_non_pris_en_charge',
  'traitement_non_propose',
  'update_check_interrupted',
  'update_configuration_missing',
  'update_digest_mismatch',
  'update_download_timeout',
  'update_feed_invalid',
  'update_signature_invalid',
  'update_version_refused',
  'window_gone',
] as const

/** The codes with which model providers refuse a request, as far as this system knows them. */
const PROVIDER_CODES = [
  'insufficient_quota',
  'credit_balance_exhausted',
  'billing_hard_limit_reached',
  'billing_no_api_budget_configured',
  'billing_wallet_depleted',
  'project_spend_limit_exceeded',
  'organization_spend_limit_exceeded',
  'workspace_spend_limit_reached',
  'spend_limit_reached',
  'rate_limit_exceeded',
  'invalid_api_key',
  'model_not_found',
  'context_length_exceeded',
  'incorrect_hostname',
  // What a provider says in words of its own, under a name of ours.
  'missing_scopes',
  'no_endpoints',
  'out_of_memory',
] as const

export type ProviderCode = (typeof PROVIDER_CODES)[number]

// Tried in this order on the lower-cased message: the first that matches gives the class.
const classes: [FailureClass, RegExp][] = [
  ['auth', /(?<![a-z0-9])40[13](?!\w)|unauthori[sz]ed|forbidden|invalid_api_key|api key/],
  ['rate_limit', /(?<!\w)429(?!\w)|rate limit|rate_limit|too many requests|quota/],
  ['timeout', /etimedout|timed? ?out|aborterror|abort(?:ed)?(?!\w)/],
  ['network', /enotfound|econnrefused|econnreset|eai_again|ehostunreach|enetunreach|fetch failed|network/],
  ['filesystem', /enoent|eacces|eperm|eisdir|enotdir|enospc|ebusy|emfile|erofs/],
  ['configuration', /not configured|non configur|invalid url|configuration|deployment/],
]

/** Anything can be thrown, not only an error. */
export function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure)
}

/** The code of an error message: an own code as it stands, else a failure class. */
export function errorCode(message?: string | null): OwnCode | FailureClass {
  const text = (message ?? '').trim()
  if (isOwnCode(text)) return text
  const lower = text.toLowerCase()
  return classes.find(([, pattern]) => pattern.test(lower))?.[0] ?? 'unknown'
}

/** The failure class of a message; an own code counts as "unknown". */
export function failureCode(message?: string | null): FailureClass {
  const code = errorCode(message)
  return isCode(code) ? code : 'unknown'
}

function isCode(value: unknown): value is FailureClass {
  return (CODES as readonly unknown[]).includes(value)
}

const ownCodes = new Set<string>(OWN_CODES)
const allCodes = new Set<string>([...OWN_CODES, ...OTHER_CODES])

export function isFailureCode(value: string): value is FailureCode {
  return allCodes.has(value)
}

export function isOwnCode(message?: string | null): message is OwnCode {
  return ownCodes.has((message ?? '').trim())
}

export function isProviderCode(value: string): boolean {
  return (PROVIDER_CODES as readonly string[]).includes(value.trim().toLowerCase())
}
