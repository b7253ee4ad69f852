// Serves the window as an ordinary web page: npm run page -- --port 4173
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { preview } from 'vite'

const root = join(import.meta.dirname, '..')
const { port } = parseArgs({ options: { port: { type: 'string', default: '4173' } } }).values

const server = await preview({
  root: join(root, 'window'),
  configFile: false,
  build: { outDir: join(root, 'dist', 'window') },
  preview: { host: 'localhost', port: Number(port), strictPort: true },
})
console.log(`Quillbeam is at ${server.resolvedUrls?.local[0]}`)
