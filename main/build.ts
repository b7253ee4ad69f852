// The settings of a build. They stay empty here: `npm run package` writes this file anew, and takes each from the
// variable of its name after QUILLBEAM_.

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

/** Where new versions and security bulletins are published, and the key that signs the versions (`npm run sign`). */
export const FEED_URL: string = ''
export const FEED_PUBLIC_KEY: string = ''
