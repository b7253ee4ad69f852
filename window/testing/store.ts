import { afterAll, vi } from 'vitest'

/** The store as a window that has just been opened finds it; `startMainPart` comes first where it should have one. */
export async function freshStore() {
  vi.resetModules()
  latest = await import('../store/state.ts')
  return {
    ...latest,
    ...(await import('../store/start.ts')),
    ...(await import('../store/sites.ts')),
    ...(await import('../store/saving.ts')),
    ...(await import('../store/reportDrafts.ts')),
    ...(await import('../store/tutorial.ts')),
  }
}

export type Store = Omit<Awaited<ReturnType<typeof freshStore>>, 'default'>

let latest: typeof import('../store/state.ts') | undefined

// A real site asks its morning questions by itself. They must not go on once the test's page is gone.
afterAll(() => latest?.set((state) => void (state.mode = 'demo'), false))
