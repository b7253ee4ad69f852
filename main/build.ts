// The packaging of the application writes this file anew.

/** Whether this is what users install, not a run from the sources. */
export const PACKAGED: boolean = false

/** The application's registration with Microsoft's identity platform. Without one nobody can sign in. */
export const MICROSOFT_CLIENT_ID: string = ''

/** Where the measures that a user agreed to are sent, and the project's key there. Without them nothing is sent. */
export const TELEMETRY_HOST: string = ''
export const TELEMETRY_KEY: string = ''

/**
 * The folder of the tutorial's films and captions ("https://…/"), on a host that lets other origins read them. Without
 * one they come from the application's resources, and play offline.
 */
export const FILM_HOSTING: string = ''
