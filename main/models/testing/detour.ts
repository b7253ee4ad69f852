import tls from 'node:tls'

// Leads this process's encrypted connections to a port of this machine, under the names that they were meant for. An
// application that is started with `--import` of this file and SERVICES_PORT takes the detour from its start.

/** Returns the function that ends the detour. */
export function detour(port: number, ca?: string): () => void {
  const { connect } = tls
  tls.connect = ((options: tls.ConnectionOptions, connected?: () => void) => {
    const servername = options.servername || options.host
    return connect({ ...options, ...(ca && { ca }), servername, host: '127.0.0.1', port }, connected)
  }) as typeof connect
  return () => {
    tls.connect = connect
  }
}

if (process.env.SERVICES_PORT) detour(Number(process.env.SERVICES_PORT))
