/** A piece older than this many days is not searched for promises when a whole folder is read. */
export const COMMITMENT_DAYS = 180

/** Minutes older than this many days are never searched: what is still open, the next ones say again. */
export const MINUTES_DAYS = 21

/** A shorter text promises nothing. */
export const LEAST_PROMISE = 40
