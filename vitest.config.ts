import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

// Where many things run at once, a test that waits for a real browser or a folder may be unlucky once. At a developer's
// desk it fails at once, so that a real race is looked into.
const retry = process.env.CI ? 1 : 0

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'rules',
          include: ['{core,locales,bridge,desktop,indexer,main,scripts}/**/*.test.ts'],
          isolate: false,
          testTimeout: 20_000,
          retry,
        },
      },
      {
        plugins: [react()],
        test: { name: 'window', include: ['window/**/*.test.{ts,tsx}'], environment: 'happy-dom', testTimeout: 20_000 },
      },
      {
        test: {
          name: 'scenarios',
          include: ['scenarios/**/*.test.ts'],
          testTimeout: 60_000,
          retry,
          hookTimeout: 60_000,
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
