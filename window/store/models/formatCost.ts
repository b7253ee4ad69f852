import { currentSystemLocale } from '../interfaceLanguage.ts'

/** Dollars as the system writes them. A cost below one would vanish in two decimals. */
export function usd(amount: number): string {
  const maximumFractionDigits = amount < 1 ? 3 : 2
  return amount.toLocaleString(currentSystemLocale(), { style: 'currency', currency: 'USD', maximumFractionDigits })
}
