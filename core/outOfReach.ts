/**
 * How the system names it that a disk or a share is away, or that another program holds a file. macOS has no name for what
 * fails on a file that only iCloud has.
 */
export const OUT_OF_REACH =
  /^(?:ENOENT|EBUSY|EACCES|EPERM|EIO|ENODEV|ENXIO|ENOTCONN|ESTALE|EMFILE|ENFILE|ETIMEDOUT|ECANCELED|E(?:CONN|HOST|NET)[A-Z]+|UNKNOWN|Unknown system error)\b/

/** Whether a failure says nothing of what the file holds. */
export function isOutOfReach(reason = ''): boolean {
  return OUT_OF_REACH.test(reason)
}
