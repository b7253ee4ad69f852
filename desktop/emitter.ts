import type { Off, Veto } from './shell.ts'

type Listener = (...args: any[]) => void

/** Events whose listeners may call something off. */
export class Emitter {
  private listeners = new Map<string, Set<Listener>>()

  on(event: string, listener: Listener): Off {
    const all = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, all.add(listener))
    return () => void all.delete(listener)
  }

  emit(event: string, ...args: unknown[]): void {
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(...args)
  }

  hears(event: string): boolean {
    return (this.listeners.get(event)?.size ?? 0) > 0
  }

  /** True when some listener calls it off. */
  vetoed(event: string, ...args: unknown[]): boolean {
    let prevented = false
    const veto: Veto = { prevent: () => void (prevented = true) }
    this.emit(event, ...args, veto)
    return prevented
  }
}
