export const MEGABYTE = 1024 * 1024

/** A larger file is not read. */
export const MAX_INDEXING_SIZE = 100 * MEGABYTE

/** The pages of a larger file are not rendered to images. */
export const MAX_PAGES_SIZE = 60 * MEGABYTE

/** The error code of a file over one of these two limits. */
export const ERROR_TOO_HEAVY = 'fichier_trop_lourd'

/** How many pages of a scan are made into images, to be read here or by a model. */
export const MAX_SCAN_PAGES = 6

/** A model is never sent more than these. */
export const MAX_SCAN_IMAGES = 8

/** The most characters of text that are kept for one file. */
export const MAX_TEXT = 200000

/** The most that all parts of a workbook may hold once inflated, and one part alone. */
export const MAX_WORKBOOK_INFLATED = 256 * MEGABYTE
export const MAX_WORKBOOK_PART = 64 * MEGABYTE

/** A larger recording is refused. */
export const MAX_RECORDING_SIZE = 2048 * MEGABYTE

/** A larger recording is not sent to transcription in one piece. */
export const MAX_AUDIO_SIZE = 25 * MEGABYTE

/** A larger attachment is not sent from the user's mailbox. */
export const MAX_ATTACHMENT_SIZE = 3 * MEGABYTE
