// What this folder needs of its surroundings beyond the language itself. Both the main part and the window have it.
declare class URL {
  constructor(address: string, base?: string)
  readonly protocol: string
  readonly username: string
  readonly password: string
  readonly origin: string
  readonly host: string
  readonly hostname: string
  readonly port: string
  readonly pathname: string
  readonly href: string
}

declare class TextDecoder {
  decode(bytes: Uint8Array): string
}

declare function structuredClone<Value>(value: Value): Value

// The clock is an argument here, so that midnight can be tested: what `new Date()` and `Date.now()` give is of no use.
interface TheClockIsAnArgument {
  handIn: 'today' | 'time'
}

interface DateConstructor {
  new (): TheClockIsAnArgument
  now(): TheClockIsAnArgument
}
