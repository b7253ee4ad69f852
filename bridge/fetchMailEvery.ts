/** How often the main part fetches the open site's mail by itself. */
export const FETCH_EVERY_MS = 10 * 60_000
