import { afterAll, vi } from 'vitest'

/** The store as a window that has just been opened finds it; `startMainPart` comes first where it should have one. */
export async function freshStore() {
  vi.resetModules()
  const state = await import('../store/state.ts')
  states.push(state)
  return {
    ...state,
    ...(await import('../store/opening/openLastSite.ts')),
    ...(await import('../store/opening/openArchiveOrDeleteSite.ts')),
    ...(await import('../store/site/changeSite.ts')),
    ...(await import('../store/site/siteCatalog.ts')),
    ...(await import('../store/autosave.ts')),
    ...(await import('../store/reports/reportDrafts.ts')),
    ...(await import('../store/reports/keepFromQuitting.ts')),
    ...(await import('../store/demo/startTutorial.ts')),
  }
}

/** A window that has started. What it should have beside the store is loaded after it, to work on the same state. */
export async function startedStore<A, B, C>(...loads: [Load<A>?, Load<B>?, Load<C>?]) {
  const store: Store = await freshStore()
  for (const load of loads) Object.assign(store, await load?.())
  await store.initialize()
  return store as Store & Exports<A> & Exports<B> & Exports<C>
}

type Load<Module> = () => Promise<Module>
type Exports<Module> = Omit<Module, 'default'>

/** A window in which these sites have been opened, one after the other. */
export async function storeAfterVisiting(...sites: { id: string }[]): Promise<Store> {
  const store = await startedStore()
  for (const { id } of sites) await store.openSite(id)
  return store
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
