import { useEffect, useEffectEvent, useRef, useState } from 'react'

/** What changes on the stage, so many milliseconds after a scene began. */
export interface Cue<Stage> {
  at: number
  change: Partial<Stage>
}

/**
 * The stage as the cues have left it, from the moment at which `playing` becomes true. Times count from that moment, so a
 * busy window catches up and does not fall behind.
 */
export function useCues<Stage extends object>(first: Stage, cues: readonly Cue<Stage>[], playing: boolean): Stage {
  const [stage, setStage] = useState(first)
  useEffect(() => {
    if (!playing) return
    const timers = cues.map(({ at, change }) => setTimeout(() => setStage((now) => ({ ...now, ...change })), at))
    return () => timers.forEach(clearTimeout)
  }, [cues, playing])
  return stage
}

/** Does something the first time that `due` holds, and never again for as long as the scene shows. */
export function useOnce(due: boolean, act: () => void): void {
  const acted = useRef(false)
  const onDue = useEffectEvent(act)
  useEffect(() => {
    if (!due || acted.current) return
    acted.current = true
    onDue()
  }, [due])
}
