import { registerHooks } from 'node:module'

// An application that is started with `--import` of this file is a build that was given a registration with Microsoft.

registerHooks({
  load(url, context, next) {
    const loaded = next(url, context)
    if (!url.endsWith('/main/build.ts')) return loaded
    const given = `MICROSOFT_CLIENT_ID: string = '${process.env.REGISTERED_AS}'`
    return { ...loaded, source: String(loaded.source).replace("MICROSOFT_CLIENT_ID: string = ''", given) }
  },
})
