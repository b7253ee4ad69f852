/** A piece older than this many days is not searched for promises when a whole folder is read. */
export const COMMITMENT_DAYS = 180

/** A shorter text promises nothing. */
export const LEAST_PROMISE = 40
