/** What tells that somebody is at the window. */
export const SIGNS = ['focus', 'pointermove', 'keydown']

let coming: Promise<void> | undefined

/** Ends when the user next does something: a notice that nobody has seen has told nothing. */
export function somebodyThere(): Promise<void> {
  coming ??= new Promise((resolve) => {
    const heard = new AbortController()
    const come = (): void => {
      heard.abort()
      coming = undefined
      resolve()
    }
    for (const sign of SIGNS) addEventListener(sign, come, { passive: true, signal: heard.signal })
  })
  return coming
}
