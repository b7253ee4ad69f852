// Nobody touches a machine during a meeting, and one that falls asleep hears nothing.

let wanted = false
let lock: WakeLockSentinel | null = null

/** Keeps the machine awake until told otherwise, as far as its system lets us. */
export function keepAwake(awake: boolean): void {
  wanted = awake
  if (awake) void ask()
  else void lock?.release()
}

async function ask(): Promise<void> {
  if (!wanted || lock || document.visibilityState !== 'visible') return
  try {
    const given = (lock = await navigator.wakeLock.request('screen'))
    given.addEventListener('release', () => (lock = null))
    if (!wanted) await given.release()
  } catch {
    // The battery may be low. What is missing from the sound is told.
  }
}

// A window that is minimised loses its lock.
document.addEventListener('visibilitychange', () => void ask())
