/** What a model server has for an answer, which may be an office computer. No other provider gets as much. */
export const LONGEST_ANSWER_MS = 600_000

/** So long may a review take: enough for the longest answer of a model that writes 70 tokens a second. */
export const REVIEW_MS = 240_000

export const CALL_LIMIT_MS = 600_000
