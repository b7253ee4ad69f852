/** How many pages of a scan are made into images, to be read here or by a model. */
export const MAX_PAGES = 6

/** A model is never sent more than these. */
export const MAX_IMAGES = 8
