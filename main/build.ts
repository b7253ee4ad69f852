// The packaging of the application writes this file anew.

/** Whether this is what users install, not a run from the sources. */
export const PACKAGED: boolean = false
