/** Ends a command that was given a name it doesn't know, and lists the names that it has. */
export function requireKnown(given: string[], known: string[], thing: string): void {
  const unknown = given.find((name) => !known.includes(name))
  if (unknown === undefined) return
  console.error(`There is no ${thing} "${unknown}". There are: ${known.join(', ')}.`)
  process.exit(1)
}
