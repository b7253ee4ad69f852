// What this window remembers on this machine, whatever site is open. Without local storage it remembers nothing.

type Key =
  | 'quillbeam:site'
  | 'quillbeam:chantier'
  | 'quillbeam:model-declined'
  | 'quillbeam:model-guide'
  | 'quillbeam:first-steps'
  | 'quillbeam:premiers-pas'
  | 'quillbeam:sign-in-asked'
  | 'quillbeam:first-cr'
  | 'quillbeam:first-cr-invitation'

export function remembered(key: Key): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** Null forgets it. */
export function remember(key: Key, value: string | null): void {
  try {
    if (value === null) localStorage.removeItem(key)
    else localStorage.setItem(key, value)
  } catch {
    // The operation goes on without it.
  }
}
