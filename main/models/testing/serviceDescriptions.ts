import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { Ajv2020 } from 'ajv/dist/2020.js'
import type { Providers } from './standInProviders.ts'

// The providers' own descriptions and recorded answers are not ours to keep. Where they lie beside the project, the
// requests are held against them too.

export const services = [process.env.QUILLBEAM_SERVICES, join(import.meta.dirname, '../../../../shared/services')].find(
  (folder) => folder && existsSync(folder),
)

export function described(name: string): any {
  return JSON.parse(readFileSync(join(services!, `${name}.json`), 'utf8'))
}

const ajv = new Ajv2020({ strictTypes: false, strictRequired: false })

/** All that is wrong with the requests that the providers got: by our own rules, and by their descriptions. */
export function objectionsOf({ faults, calls, models }: Providers): string[] {
  if (!services) return faults
  const refused = calls.flatMap(({ provider, service, model, body }) => {
    if (service !== 'chat' && service !== 'transcription' && service !== 'exchange') return []
    if (!ajv.getSchema(provider)) ajv.addSchema(described(provider))
    const behind = models[provider].find(({ id }) => id === model)?.model
    const request = `${provider}#/$defs/${service === 'exchange' ? 'keyExchange' : service}Request`
    return ajv.validate(request, { ...body, ...(behind && { model: behind }) })
      ? []
      : `${provider} ${model}: ${ajv.errorsText()}`
  })
  return [...faults, ...refused]
}
