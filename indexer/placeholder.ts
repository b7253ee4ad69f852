/**
 * Exports nothing, but makes this file a module with its own scope.
 */
export {}
