import { partsOf, type Call } from './calls.ts'

// What the real providers refuse. Written from their own descriptions, not from what we send, so that a test can tell
// us that we are wrong.

/** What is wrong with a request, given the model behind its name; nothing when the provider would take it. */
export function faultOf(call: Call, model: string): string | undefined {
  const rules = call.service === 'chat' ? chatRules : call.service === 'transcription' ? audioRules : () => ({})
  const broken = Object.entries({ ...headRules(call), ...rules(call, model) }).find(([, holds]) => !holds)
  return broken?.[0]
}

type Rules = Record<string, unknown>

const PLAIN_NAME = /^[\w-]{1,64}$/

function headRules({ provider, headers, path }: Call): Rules {
  return {
    'the API version is missing': provider !== 'anthropic' || headers['anthropic-version'] === '2023-06-01',
    'the API version is unknown': provider !== 'azure' || /\?api-version=\d{4}-\d\d-\d\d(-preview)?$/.test(path),
  }
}

function chatRules(call: Call, model: string): Rules {
  const { provider, body, name = '', schema, images } = call
  const messages: any[] = Array.isArray(body.messages) ? body.messages : []
  const parts = messages.flatMap(partsOf)
  const common = {
    'there are no messages': messages.length > 0,
    'a message has no text': parts.every((part) => part.type !== 'text' || typeof part.text === 'string'),
    'an image is not Base64': images.every((image) => /^[\w+/=]+$/.test(image ?? '')),
  }
  if (provider === 'ollama') {
    const tokens = call.text.length / 4 + images.length * 1500
    return {
      ...common,
      'content must be a text': messages.every(({ content }) => typeof content === 'string'),
      'the answer would be a stream': body.stream === false,
      // The real one drops the start of such a prompt, unless told not to, and answers as if all were well.
      'the prompt is longer than the context': tokens <= (body.options?.num_ctx ?? 4096),
      'the thinking would eat the budget': body.think === false || !model.startsWith('qwen3'),
    }
  }
  if (provider === 'anthropic') {
    const sources = parts.flatMap((part) => part.source ?? [])
    return {
      ...common,
      ...only(body, 'model max_tokens system tools tool_choice messages'),
      'max_tokens is required': Number.isInteger(body.max_tokens),
      'a message has an unknown role': messages.every(({ role }) => role === 'user' || role === 'assistant'),
      'a text is empty': parts.every((part) => part.text !== ''),
      'a part is of an unknown type': parts.every(({ type }) => type === 'text' || type === 'image'),
      'an image is of another type': sources.every(({ media_type }) => /^image\/(jpeg|png|gif|webp)$/.test(media_type)),
      'an image exceeds 5 MB': images.every((image) => image.length <= 5 * 1024 * 1024),
      'the tool has no plain name': PLAIN_NAME.test(name) && body.tool_choice?.name === name,
      'the tool takes no object': schema?.type === 'object',
      'this model refuses a forced tool': !/^claude-(sonnet|opus)-5-[5-9]/.test(model),
    }
  }
  const openAiStyle = {
    ...common,
    'a part is of an unknown type': parts.every(({ type }) => type === 'text' || type === 'image_url'),
    'a system message holds an image': messages.every(
      (one) => one.role === 'user' || partsOf(one).every(({ type }) => type === 'text'),
    ),
    'the schema has no plain name': PLAIN_NAME.test(name),
  }
  if (provider === 'mistral') {
    return {
      ...openAiStyle,
      ...only(body, 'model max_tokens response_format messages'),
      'there are more than 8 images': images.length <= 8,
      'an image exceeds 10 MB': images.every((image) => image.length <= 10 * 1024 * 1024),
    }
  }
  const strict = { ...openAiStyle, ...strictRules(schema) }
  if (provider === 'openrouter') return { ...strict, ...only(body.provider ?? {}, 'zdr data_collection ignore') }
  return {
    ...strict,
    ...only(body, 'model max_tokens max_completion_tokens reasoning_effort response_format messages'),
    'a reasoning model refuses max_tokens': !/^(gpt-[5-9]|o\d)/.test(model) || !('max_tokens' in body),
    'this model refuses reasoning_effort': !model.startsWith('gpt-4') || !('reasoning_effort' in body),
  }
}

function audioRules({ provider, body, audio }: Call, model: string): Rules {
  const common = {
    'there is no recording': audio?.length,
    'the recording does not state its length': !audio?.includes(OF_UNKNOWN_LENGTH),
  }
  if (provider === 'openrouter') {
    return {
      ...common,
      'the recording has no format': body.input_audio?.format,
      'the format of the answer is unknown': [undefined, 'json', 'verbose_json'].includes(body.response_format),
    }
  }
  const spoken = { ...common, 'the language is no code': /^\w\w$/.test(body.language ?? 'fr') }
  if (provider === 'mistral') return { ...spoken, ...only(body, 'file model language') }
  const diarizes = model.includes('diarize')
  const language = model.startsWith('gpt-transcribe') ? 'languages' : 'language'
  return {
    ...spoken,
    ...only(body, `file model response_format chunking_strategy ${language}`),
    'the recording exceeds 25 MB': (audio?.length ?? 0) <= 25 * 1024 * 1024,
    'only whisper gives verbose_json': body.response_format !== 'verbose_json' || model.includes('whisper'),
    'only a diarising model gives diarized_json': body.response_format !== 'diarized_json' || diarizes,
    'a diarising model needs chunking_strategy': !diarizes || body.chunking_strategy === 'auto',
  }
}

/** How a WebM begins that a browser writes while it records. */
const OF_UNKNOWN_LENGTH = Buffer.from('1853806701ffffffffffffff', 'hex')

const NOT_STRICT = ['allOf', 'oneOf', 'not', 'if', 'then', 'else', 'dependentRequired', 'dependentSchemas', 'nullable']

function strictRules(schema: any): Rules {
  const nodes = nodesOf(schema ?? {})
  const objects = nodes.filter(({ properties }) => properties)
  const enums: unknown[][] = nodes.flatMap((node) => (node.enum ? [node.enum] : []))
  return {
    'a strict schema is an object': schema?.type === 'object',
    'a strict schema uses a word that it may not': nodes.every((node) => NOT_STRICT.every((word) => !(word in node))),
    'a member of a strict schema has no type': nodes.every((node) => node.type ?? node.anyOf ?? node.$ref),
    'an object of a strict schema is open': objects.every((node) => node.additionalProperties === false),
    'a member of a strict schema is not required': objects.every(({ properties, required }) =>
      Object.keys(properties).every((member) => required?.includes(member)),
    ),
    'an enum is empty': enums.every((values) => values.length > 0),
    'a strict schema holds more than 500 enum values': enums.flat().length <= 500,
  }
}

function nodesOf(node: any): any[] {
  const below = [node.items ?? [], node.anyOf ?? [], Object.values({ ...node.properties, ...node.$defs })].flat()
  return [node, ...below.flatMap(nodesOf)]
}

function only(body: object, members: string): Rules {
  const unknown = Object.keys(body).find((member) => !members.split(' ').includes(member))
  return { [`unknown member ${unknown}`]: unknown === undefined }
}
