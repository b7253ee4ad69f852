import { comparable } from './search/withoutAccents.ts'

/** Where a meeting's report and its recording are filed, in the site's folder. */
export const REPORTS_FOLDER = 'Comptes-rendus'
export const RECORDINGS_FOLDER = 'Enregistrements'

/** What lies there tells how things were at a meeting. */
export function liesWithReports(path: string): boolean {
  // A colleague's system may write the same name with other letters.
  const folders = path.split(/[/\\]+/).slice(0, -1)
  return folders.some((folder) => comparable(folder) === comparable(REPORTS_FOLDER))
}

/** Where a site's folder keeps the fetched mails. */
export const MAIL_FOLDER = 'Emails'

/** Where a site's folder keeps who agreed to be recorded. */
export const CONSENT_REGISTER = 'consentements-enregistrement.txt'

/** Where a report's PDF lies in the site's folder, as the user reads it. */
export function reportFile(reference: string): string {
  return `${REPORTS_FOLDER}/${reference}.pdf`
}

/** What every fetched mail is called, each in a folder of its own. */
export const MESSAGE_FILE = 'message.eml'

/** Exchange takes the words below a photo out of a mail, and attaches them under such a name. */
export function isCutOut(attachment?: string | null): boolean {
  return /^ATT\d{5}\.+(?:txt|html?)$/i.test(attachment ?? '')
}

/** It lies where the mailbox puts what it fetches. A mail that the user saved elsewhere says nothing of its neighbours. */
export function cameByMail(path: string): boolean {
  return path.split(/[/\\]+/).at(-3) === MAIL_FOLDER
}

/** The day and the first digits of a message's fingerprint, from the name of the folder that was made for it. */
export function markInName(folder: string): string | undefined {
  const [, day, digits] = /^(\d{4}-\d\d-\d\d|sans-date) .+ ([0-9a-f]{6})$/.exec(folder) ?? []
  return digits && `${day} ${digits}`
}

/** It lies in the folder of a fetched mail, wherever the user has filed that. */
export function liesWithMail(path: string): boolean {
  const folders = path.split(/[/\\]+/).slice(0, -1)
  return cameByMail(path) || folders.some(markInName)
}
