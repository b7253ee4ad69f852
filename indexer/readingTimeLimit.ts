/** Seconds after which a reader is given up. */
export const READING_SECONDS = 60
