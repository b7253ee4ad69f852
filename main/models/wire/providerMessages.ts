// A conversation and a recording, in the shape that each provider takes.

type MessagePart = { type: 'text'; text: string } | { type: 'image'; mime: string; base64: string }

export interface ModelMessage {
  role: 'system' | 'user'
  content: string | MessagePart[]
}

export interface AudioInput {
  mime: string
  bytes: Buffer
}

export function openAiMessages(messages: ModelMessage[]): object[] {
  const shaped = (part: MessagePart): object =>
    part.type === 'text'
      ? { type: 'text', text: part.text }
      : { type: 'image_url', image_url: { url: `data:${part.mime};base64,${part.base64}` } }
  return messages.map(({ role, content }) => ({
    role,
    content: typeof content === 'string' ? content : content.map(shaped),
  }))
}

export function anthropicSystem(messages: ModelMessage[]): string {
  return messages
    .filter(({ role }) => role === 'system')
    .map(textIn)
    .join('\n\n')
}

export function anthropicMessages(messages: ModelMessage[]): object[] {
  const shaped = (part: MessagePart): object[] => {
    if (part.type === 'text') return part.text ? [{ type: 'text', text: part.text }] : []
    return [{ type: 'image', source: { type: 'base64', media_type: part.mime, data: part.base64 } }]
  }
  return messages
    .filter(({ role }) => role !== 'system')
    .map(({ content }) => ({ role: 'user', content: typeof content === 'string' ? content : content.flatMap(shaped) }))
}

export function ollamaMessages(messages: ModelMessage[]): object[] {
  return messages.map((message) => {
    const images = imagesIn(message)
    return { role: message.role, content: textIn(message), ...(images.length > 0 && { images }) }
  })
}

/** About as many tokens as a text takes. */
export function tokensOf(text: string): number {
  return text.length / 3
}

export function textIn({ content }: ModelMessage): string {
  if (typeof content === 'string') return content
  return content.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n')
}

export function imagesIn({ content }: ModelMessage): string[] {
  return typeof content === 'string' ? [] : content.flatMap((part) => (part.type === 'image' ? part.base64 : []))
}
