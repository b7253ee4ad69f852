import { spawnSync } from 'node:child_process'
import { delimiter, join } from 'node:path'

/** Runs one of the tools that are installed in a project, and answers its exit status. */
export function runTool(root: string, tool: string, args: string[], platform = process.platform): number | null {
  const options = {
    cwd: root,
    stdio: 'inherit' as const,
    // The build has declared this process a production one, which the tests are not.
    env: {
      ...process.env,
      PATH: join(root, 'node_modules', '.bin') + delimiter + process.env.PATH,
      NODE_ENV: undefined,
    },
  }
  if (platform !== 'win32') return spawnSync(tool, args, options).status
  // Windows needs a shell for it, which cuts at every blank: the tool goes by its name alone, its arguments in quotes.
  return spawnSync([tool, ...args.map((arg) => `"${arg}"`)].join(' '), { ...options, shell: true }).status
}
