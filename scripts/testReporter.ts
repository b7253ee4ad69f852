import type { Reporter, TestModule } from 'vitest/node'

/** Ends a run by naming what its count of passed tests would hide. */
export const exceptions: Reporter = {
  onTestRunEnd(modules: readonly TestModule[]) {
    for (const test of modules.flatMap((module) => [...module.children.allTests()])) {
      const name = `${test.module.relativeModuleId} > ${test.fullName}`
      const result = test.result()
      if (test.diagnostic()?.flaky) {
        console.log(`Needed a second try: ${name}`)
        for (const { stack, message } of result.errors ?? []) console.log(stack ?? message)
      }
      if (result.state === 'skipped' && test.options.mode === 'skip') console.log(`Passed over: ${name}`)
    }
  },
}
