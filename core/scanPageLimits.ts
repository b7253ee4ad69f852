/** Pages rendered of a PDF when nothing else is asked. */
export const MAX_PAGES = 6

export const MAX_IMAGES = 8
