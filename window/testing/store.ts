import { vi } from 'vitest'

/** The store as a window that has just been opened finds it; `startMainPart` comes first where it should have one. */
export async function freshStore() {
  vi.resetModules()
  return {
    ...(await import('../store/state.ts')),
    ...(await import('../store/start.ts')),
    ...(await import('../store/sites.ts')),
    ...(await import('../store/saving.ts')),
    ...(await import('../store/reportDrafts.ts')),
    ...(await import('../store/tutorial.ts')),
  }
}

export type Store = Omit<Awaited<ReturnType<typeof freshStore>>, 'default'>
