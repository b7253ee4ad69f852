import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'
import { exceptions } from './scripts/testReporter.ts'

// Every machine runs the tests in the same time zone. A test that is about zones names its own.
process.env.TZ = 'UTC'

const WITH_A_BROWSER = ['scenarios/**/*.test.ts', 'desktop/desktop.test.ts']

// No test measures a time. Its limits only end one that hangs, so they leave room for a busy machine.
const patient = {
  // Who asks for many lives by chance waits for them.
  testTimeout: process.env.LIVES ? 0 : 120_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 60_000 } },
}

export default defineConfig({
  test: {
    reporters: ['default', exceptions],
    projects: [
      {
        test: {
          ...patient,
          name: 'rules',
          include: ['{core,locales,bridge,desktop,indexer,main,scripts}/**/*.test.ts'],
          exclude: WITH_A_BROWSER,
          isolate: false,
          setupFiles: ['scripts/pastMidnight.ts', 'scripts/freshModules.ts'],
        },
      },
      {
        plugins: [react()],
        test: {
          ...patient,
          name: 'window',
          include: ['window/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: 'window/testing/sameDay.ts',
        },
      },
      {
        test: {
          ...patient,
          name: 'scenarios',
          include: WITH_A_BROWSER,
          setupFiles: 'scripts/pastMidnight.ts',
          testTimeout: 180_000,
          // On a build machine a real browser may be unlucky once, and the run names the test. At a desk it fails at
          // once, so that a race is looked into.
          retry: process.env.CI ? 1 : 0,
          maxWorkers: 4,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
})
