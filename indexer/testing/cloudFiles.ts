// Loaded before the process that reads files: whoever opens "x.txt" in the folder "cloud" waits until it has been fetched,
// which it has been as soon as "x.txt.here" lies beside it.

import fs from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'

const { open } = fs
const { readFile } = fs.promises

async function arrival(path: unknown): Promise<void> {
  if (!/[\\/]cloud[\\/]/.test(String(path))) return
  await new Promise<void>((resolve) => {
    const looking = setInterval(() => {
      if (!fs.existsSync(`${String(path)}.here`)) return
      clearInterval(looking)
      resolve()
    }, 10)
  })
}

Object.assign(fs, {
  open: (path: string, ...rest: unknown[]) => void arrival(path).then(() => open(path, ...(rest as [never]))),
})
Object.assign(fs.promises, {
  readFile: async (path: string, ...rest: []) => {
    await arrival(path)
    return readFile(path, ...rest)
  },
})
syncBuiltinESMExports()
