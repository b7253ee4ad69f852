// Serves the window as an ordinary web page, which shows every change at once: npm run page -- --port 4173
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { createServer } from 'vite'

const root = join(import.meta.dirname, '..')
const { port } = parseArgs({ options: { port: { type: 'string', default: '4173' } } }).values

const server = await createServer({
  root: join(root, 'window'),
  configFile: join(root, 'vite.config.ts'),
  server: { port: Number(port), strictPort: true },
})
await server.listen()
console.log(`Quillbeam is at ${server.resolvedUrls?.local[0]}`)
