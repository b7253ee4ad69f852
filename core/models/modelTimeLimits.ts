// How long a model may take for each thing that it is asked.

/** What a model server has for an answer, which may be an office computer. No other provider gets as much. */
export const LONGEST_ANSWER_MS = 600_000

/** A worksheet's review: enough for the longest answer of a model that writes 70 tokens a second. */
export const REVIEW_MS = 240_000

/** A meeting's report, drafted from its transcript. */
export const REPORT_MS = 180_000

/** The pages of one scan. */
export const SCAN_MS = 120_000

/** A recording, or a part of a long one. */
export const TRANSCRIPTION_MS = 600_000
