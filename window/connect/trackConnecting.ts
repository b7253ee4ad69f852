import { useEffect, useRef } from 'react'
import type { UiEvent } from '../../bridge/measuredEventNames.ts'
import type { Bridge } from '../../bridge/operations.ts'
import type { Guide } from '../../core/guides/guides.ts'
import type { ConnectEntry } from '../shell/screenRequests.ts'
import { modelPossible } from '../store/models/modelStatus.ts'
import { getState } from '../store/state.ts'

// What the usage events tell of the way to a model: names from closed sets, never an amount, an address or a key.

export type Track = (event: UiEvent, properties?: Record<string, string>) => void

/** An event that cannot be sent is lost without a word. */
export function trackWith(api: Bridge): Track {
  return (event, properties) => void api.trackUi(event, properties).catch(() => {})
}

/** How an event names the guide that was on screen. */
export function named({ provider, revision }: Guide): Record<string, string> {
  return { provider, revision }
}

export function hasModel(): boolean {
  return modelPossible(getState().settings)
}

interface SetupVisit {
  configuration: 'absent' | 'present'
  attempted: boolean
}

/** Counts one stay on the page, even when the page is built twice in a row. Answers what marks it as attempted. */
export function useVisit(api: Bridge, entry: ConnectEntry): () => void {
  const visit = useRef<SetupVisit>(null)
  const ending = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    const track = trackWith(api)
    clearTimeout(ending.current)
    if (!visit.current) {
      visit.current = { configuration: hasModel() ? 'present' : 'absent', attempted: false }
      track('model_setup_viewed', { configuration: visit.current.configuration, entry })
    }
    const end = (): void => {
      const ended = visit.current
      visit.current = null
      if (ended?.configuration === 'absent' && !ended.attempted && !hasModel()) track('model_setup_dismissed')
    }
    return () => {
      ending.current = setTimeout(end)
    }
  }, [api, entry])
  return () => {
    if (visit.current) visit.current.attempted = true
  }
}
