/** What a model server has for an answer, which may be an office computer. No other provider gets as much. */
export const LONGEST_ANSWER_MS = 600_000
