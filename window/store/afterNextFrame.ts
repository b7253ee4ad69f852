const UNSEEN_MS = 500
/** What waited for the frame, a click for instance, comes first. */
const PAUSE_MS = 8

/** Ends after the next frame; a window that nobody sees draws none. */
export function afterNextFrame(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, UNSEEN_MS)
    requestAnimationFrame(() => setTimeout(resolve, PAUSE_MS))
  })
}
