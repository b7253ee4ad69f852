import { localToday } from './days.ts'
import { getState, set } from './state.ts'
import { morningRound } from './worksheets.ts'

// What a real site does by itself while the window is open.

const ROUND_INTERVAL_MS = 30 * 60 * 1000
let timer: ReturnType<typeof setInterval> | undefined

export function scheduleRounds(): void {
  if (timer) return
  timer = setInterval(startRound, ROUND_INTERVAL_MS)
  // A window that stayed open overnight shows today as soon as the user comes back to it.
  addEventListener('focus', startRound)
}

/** Also started when a real site has opened and when its folder was read. */
export function startRound(): void {
  refreshToday()
  morningRound()
}

/** After midnight the site lives on its next day. */
function refreshToday(): void {
  const { ready, frozen, mode, catalog, site, today } = getState()
  const tutorial = catalog.find((entry) => entry.id === site.id)?.tutorial
  const day = localToday()
  if (!ready || frozen || mode !== 'real' || tutorial || day === today) return
  set((state) => {
    state.today = day
  })
}
