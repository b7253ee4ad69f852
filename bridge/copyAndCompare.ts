// Plain data: what JSON can say. Records are compared and copied member by member, as their JSON text would be.

/** Two different sets or dates would look the same here, so a type that holds one does not compile. */
export type Plain<Value> = Value extends string | number | boolean | null | undefined
  ? Value
  : Value extends Date | ReadonlySet<unknown> | ReadonlyMap<unknown, unknown> | ArrayBufferView | Callable
    ? never
    : { [Key in keyof Value]: Plain<Value[Key]> }

type Callable = (...args: never) => unknown

/** Freezes a value through and through. Whatever is changed in place afterwards fails at its own line. */
export function fix(value: unknown): void {
  if (typeof value !== 'object' || value === null || Object.isFrozen(value)) return
  Object.freeze(value)
  for (const member of Object.values(value)) fix(member)
}

export function isFixed(value: object): boolean {
  if (!Object.isFrozen(value)) return false
  for (const member of Object.values(value) as unknown[]) {
    if (typeof member === 'object' && member !== null && !isFixed(member)) return false
  }
  return true
}

/** A copy that later changes don't reach. It shares the texts, which are nearly all of the size, and what is fixed. */
export function copyOf<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null || isFixed(value)) return value
  if (Array.isArray(value)) return value.map(copyOf) as Value
  const copy = { ...value } as Record<string, unknown>
  for (const key in copy) {
    if (typeof copy[key] === 'object') copy[key] = copyOf(copy[key])
  }
  return copy as Value
}

/** Whether two values say the same. An absent member and an undefined one do. */
export function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true
  if (typeof a !== 'object' || typeof b !== 'object' || a === null || b === null) return false
  if (Array.isArray(a) || Array.isArray(b)) return Array.isArray(a) && Array.isArray(b) && isSameList(a, b)
  return isSameObject(a as Record<string, unknown>, b as Record<string, unknown>)
}

// A whole site goes through here at every save: what is the very same is passed over without a call.

function isSameObject(a: Record<string, unknown>, b: Record<string, unknown>): boolean {
  let defined = 0
  for (const key in a) {
    const value = a[key]
    // Every object answers to this name, also one without such a member.
    const other = key === '__proto__' && !Object.hasOwn(b, key) ? undefined : b[key]
    if (value !== other && !isSame(value, other)) return false
    if (value !== undefined) defined++
  }
  // Counting the members of the second is quicker than looking each of them up in the first.
  for (const key in b) if (b[key] !== undefined) defined--
  return defined === 0
}

function isSameList(a: unknown[], b: unknown[]): boolean {
  if (a.length !== b.length) return false
  for (let index = 0; index < a.length; index++) {
    const value = a[index]
    const other = b[index]
    if (value !== other && !isSame(value, other)) return false
  }
  return true
}
