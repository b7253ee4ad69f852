/** A piece older than this many days is not searched for promises when a whole folder is read. */
export const COMMITMENT_DAYS = 180
