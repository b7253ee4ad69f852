/** The maker's web site. */
export const MAKER_SITE = 'https://quillbeam.example'

/** The maker's feedback mailbox. */
export const FEEDBACK_ADDRESS = 'retours@quillbeam.example'

/** Where the erasure of what was measured is asked for. */
export const PRIVACY_ADDRESS = 'donnees@quillbeam.example'
