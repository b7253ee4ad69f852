import { normalize } from '../search/withoutAccents.ts'

/** The trade lots, in the order of a site's contracts. "TCE" (all trades), "MOA" and "MOE" stand outside the list. */
export const TRADES = [
  { code: 'GO', label: 'Gros œuvre' },
  { code: 'VRD', label: 'VRD' },
  { code: 'ETA', label: 'Étanchéité' },
  { code: 'MEX', label: 'Menuiseries extérieures' },
  { code: 'SER', label: 'Serrurerie — métallerie' },
  { code: 'CVC', label: 'CVC — plomberie' },
  { code: 'ELEC', label: 'Électricité CFO/CFA' },
  { code: 'PLA', label: 'Plâtrerie — cloisons' },
  { code: 'MIN', label: 'Menuiseries intérieures' },
  { code: 'PEI', label: 'Peinture — revêtements' },
  { code: 'ASC', label: 'Ascenseurs' },
  { code: 'OPC', label: 'OPC — pilotage' },
] as const

export const TRADE_LABEL: Readonly<Record<string, string>> = Object.fromEntries(
  TRADES.map((trade) => [trade.code, trade.label]),
)

/** The label of a trade, or the code itself for one that has none. */
export function tradeLabel(code: string): string {
  return TRADE_LABEL[code] ?? code
}

/**
 * The code of the only trade that a list can mean by the beginnings of its words, "Plâtrerie", "Menuiseries int.", or by its
 * first six letters, "Peinture / sols souples"; else these letters: "Plomberie" is a lot of its own.
 */
export function tradeCodeOf(name: string): string {
  const cut = name.toUpperCase().slice(0, 6)
  return codeBegunBy(name) ?? codeBegunBy(cut) ?? cut
}

function codeBegunBy(name: string): string | undefined {
  const [first = '', ...others] = wordsOf(name)
  const meant = TRADES.filter(({ label }) => {
    const known = wordsOf(label)
    return first.length > 2 && [first, ...others].every((word, at) => known[at]?.startsWith(word.slice(0, 6)))
  })
  return meant.length === 1 ? meant[0]!.code : undefined
}

function wordsOf(name: string): string[] {
  return normalize(name).match(/[a-z\d]+/g) ?? []
}
