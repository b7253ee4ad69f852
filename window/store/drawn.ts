const UNSEEN_MS = 500

/** Ends after the next frame; a window that nobody sees draws none. */
export function drawn(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, UNSEEN_MS)
    requestAnimationFrame(() => setTimeout(resolve))
  })
}
