/** The models that think before they answer are asked to do so briefly. */
export function reasoning(model: string): { reasoning_effort?: 'low' } {
  const bare = model.slice(model.lastIndexOf('/') + 1)
  return /^(?:gpt-[5-9]|o\d)/i.test(bare) ? { reasoning_effort: 'low' } : {}
}
