import { type ComponentType, useEffect, useState } from 'react'

/**
 * A screen whose code is fetched when it is first opened. It shows the moment that it is there: behind React's own `lazy`
 * it would be held back for 300 ms.
 */
export function loadWhenOpened<Props extends object>(load: () => Promise<ComponentType<Props>>): ComponentType<Props> {
  let Loaded: ComponentType<Props> | undefined
  return function WhenOpened(props) {
    const [outcome, setOutcome] = useState<{ failure?: unknown }>()
    useEffect(() => {
      if (Loaded) return
      load().then(
        (screen) => {
          Loaded ??= screen
          setOutcome({})
        },
        (failure: unknown) => setOutcome({ failure }),
      )
    }, [])
    if (outcome?.failure) throw outcome.failure
    return Loaded ? <Loaded {...props} /> : null
  }
}
