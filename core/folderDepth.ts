/** Folder levels that are read below a site folder. */
export const MAX_DEPTH = 8
