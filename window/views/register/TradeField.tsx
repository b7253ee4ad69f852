import { TRADES } from '../../../core/register/trades.ts'
import { Select } from '../../look/Field.tsx'
import { useText } from '../../store/interfaceLanguage.ts'

/** All trades together, then each one. */
const CODES: string[] = ['TCE', ...TRADES.map(({ code }) => code)]

export function TradeField({ value, onTrade }: { value: string; onTrade: (code: string) => void }) {
  const t = useText()
  // An imported register may hold codes of its own.
  const codes = CODES.includes(value) ? CODES : [value, ...CODES]
  return (
    <Select label={t('register.field.trade')} value={value} onChange={(event) => onTrade(event.target.value)}>
      {codes.map((code) => (
        <option key={code}>{code}</option>
      ))}
    </Select>
  )
}
