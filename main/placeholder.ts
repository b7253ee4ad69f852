/**
 * Makes this file a module, with nothing to import from it.
 */
export {}
