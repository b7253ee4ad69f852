export type Pair = readonly [french: string, english: string]

/** The placeholders of a text. */
export type Names<Text extends string> = Text extends `${string}{{${infer Name}}}${infer Rest}`
  ? Name | Names<Rest>
  : never
type SameNames<Part> = {
  [Key in keyof Part]: Part[Key] extends readonly [infer French extends string, infer English extends string]
    ? [Names<French>, Names<English>] extends [Names<English>, Names<French>]
      ? Part[Key]
      : 'The two texts have different placeholders'
    : never
}

/** A namespace of the catalogue. A missing English text or a placeholder that only one language has does not compile. */
export function texts<const Part extends Record<string, Pair>>(part: Part & SameNames<Part>): Part {
  return part
}
