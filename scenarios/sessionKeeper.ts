import { spawn, spawnSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'

const NAME = 'org.freedesktop.login1'

const busOf = (socket: string) => `<busconfig><type>system</type><listen>unix:path=${socket}</listen>
<policy context="default"><allow send_destination="*"/><allow receive_sender="*"/><allow own="*"/></policy></busconfig>`

/** Stands in for the part of the system that shuts the machine down, on a bus of its own. */
export class SessionKeeper {
  /** What an application finds it by. */
  readonly env: Record<string, string>
  private readonly stops: (() => void)[] = []

  constructor(folder: string) {
    const socket = join(folder, 'system-bus')
    this.env = { DBUS_SYSTEM_BUS_ADDRESS: `unix:path=${socket}` }
    writeFileSync(`${socket}.conf`, busOf(socket))
    this.run('dbus-daemon', `--config-file=${socket}.conf`, '--nofork')
    while (!this.ask('org.freedesktop.DBus', 'org.freedesktop.DBus.GetId').includes("'"));
    this.run('/usr/bin/python3', '-m', 'dbusmock', '--system', '--template', 'logind')
  }

  /** The programs for which a shutdown waits a moment. */
  waitsFor(): string[] {
    const locks = this.ask(NAME, `${NAME}.Manager.ListInhibitors`)
    return [...locks.matchAll(/'shutdown', '([^']+)', '[^']*', 'delay'/g)].map(([, program = '']) => program)
  }

  /** Tells everybody that the machine is about to shut down. */
  announceShutdown(): void {
    const signal = [`${NAME}.Manager`, 'PrepareForShutdown', 'b', '[<true>]']
    this.ask(NAME, 'org.freedesktop.DBus.Mock.EmitSignal', ...signal)
  }

  stop(): void {
    for (const stop of this.stops) stop()
  }

  private run(program: string, ...args: string[]): void {
    const child = spawn(program, args, { env: { ...process.env, ...this.env }, stdio: 'ignore' })
    const stop = () => void child.kill()
    process.on('exit', stop)
    this.stops.push(stop)
  }

  private ask(name: string, method: string, ...args: string[]): string {
    const path = `/${name.replaceAll('.', '/')}`
    const call = ['call', '--system', '--dest', name, '--object-path', path, '--method', method, ...args]
    return spawnSync('gdbus', call, { env: { ...process.env, ...this.env }, encoding: 'utf8' }).stdout
  }
}
