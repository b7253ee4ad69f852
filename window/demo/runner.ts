import { useRef, useState } from 'react'

/** Runs what the user asks of the tutorial, one thing at a time. */
export interface Runner {
  busy: boolean
  /** The last action failed. */
  failed: boolean
  run: (action: () => Promise<unknown>) => void
}

export function useRunner(): Runner {
  const running = useRef(false)
  const [state, setState] = useState({ busy: false, failed: false })

  function end(failed: boolean): void {
    running.current = false
    setState({ busy: false, failed })
  }

  function run(action: () => Promise<unknown>): void {
    if (running.current) return
    running.current = true
    setState({ busy: true, failed: false })
    action().then(
      () => end(false),
      () => end(true),
    )
  }
  return { ...state, run }
}
