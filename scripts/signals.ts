import type { ChildProcess } from 'node:child_process'

/**
 * Leaves it to a program that we started to end in order. Windows tells every process of a terminal of Ctrl+C, and a signal
 * that is handed on there kills at once.
 */
export function handOnSignals(child: () => ChildProcess, platform = process.platform): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => platform === 'win32' || child().kill(signal))
  }
}
