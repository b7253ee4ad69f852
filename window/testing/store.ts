import { afterAll, vi } from 'vitest'

/** The store as a window that has just been opened finds it; `startMainPart` comes first where it should have one. */
export async function freshStore() {
  vi.resetModules()
  const state = await import('../store/state.ts')
  states.push(state)
  return {
    ...state,
    ...(await import('../store/start.ts')),
    ...(await import('../store/site/catalog.ts')),
    ...(await import('../store/site/changeSite.ts')),
    ...(await import('../store/saving.ts')),
    ...(await import('../store/reports/drafts.ts')),
    ...(await import('../store/demo/tutorial.ts')),
  }
}

/** Lets the requests that are under way, and those that follow from them, go and come back: by turns, not by the clock. */
export async function settled(): Promise<void> {
  for (let round = 0; round < 10; round++) {
    await new Promise((resolve) => setTimeout(resolve))
    for (let turn = 0; turn < 10; turn++) await new Promise((resolve) => setImmediate(resolve))
  }
}

export type Store = Omit<Awaited<ReturnType<typeof freshStore>>, 'default'>

const states: (typeof import('../store/state.ts'))[] = []

// A real site asks its morning questions by itself. They must not go on once the tests' page is gone.
afterAll(() => {
  for (const { set } of states) set((state) => void (state.mode = 'demo'), false)
})
