import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'

export const PROJECT_KEY = 'phc_of-the-tests'

interface Collected {
  event: string
  uuid: string
  timestamp: string
  distinct_id: string
  properties: Record<string, any>
}

/** Stands in for the service that takes the measures. Like the real one it answers 200 to what it then throws away. */
export class Collector {
  /** Every body that came, whatever was answered. */
  readonly bodies: string[] = []
  readonly events: Collected[] = []
  status = 200
  address = ''
  private readonly server = createServer((request, response) => {
    void text(request).then(
      (body) => {
        this.bodies.push(body)
        if (this.status === 200 && request.url === '/batch/') this.take(body)
        response.writeHead(this.status, { location: '/elsewhere' }).end('{}')
      },
      () => {},
    )
  })

  static async start(): Promise<Collector> {
    const collector = new Collector()
    await new Promise<void>((resolve) => collector.server.listen(0, '127.0.0.1', resolve))
    collector.address = `http://127.0.0.1:${(collector.server.address() as AddressInfo).port}`
    return collector
  }

  /** What an application needs to send its measures here. */
  get env(): Record<string, string> {
    return { QUILLBEAM_TELEMETRY_HOST: this.address, QUILLBEAM_TELEMETRY_KEY: PROJECT_KEY }
  }

  names(): string[] {
    return this.events.map(({ event }) => event)
  }

  stop(): void {
    this.server.closeAllConnections()
    this.server.close()
  }

  private take(body: string): void {
    const { api_key, batch } = JSON.parse(body) as { api_key: string; batch: Collected[] }
    if (api_key === PROJECT_KEY) this.events.push(...batch.filter(({ event, distinct_id }) => event && distinct_id))
  }
}
