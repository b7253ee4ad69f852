/** Where a meeting's report and its recording are filed, in the site's folder. */
export const REPORTS_FOLDER = 'Comptes-rendus'
export const RECORDINGS_FOLDER = 'Enregistrements'

/** Where a site's folder keeps the fetched mails. */
export const MAIL_FOLDER = 'Emails'

/** Where a site's folder keeps who agreed to be recorded. */
export const CONSENT_REGISTER = 'consentements-enregistrement.txt'

/** Where a report's PDF lies in the site's folder, as the user reads it. */
export function reportFile(reference: string): string {
  return `${REPORTS_FOLDER}/${reference}.pdf`
}
