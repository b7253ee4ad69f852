import type { LucideIcon } from 'lucide-react'

/** A drawn sign: 20 px in the side bar, 16 beside text, 14 in second lines. It never stands without a word. */
export function Icon({ of: Drawing, size = 16 }: { of: LucideIcon; size?: 14 | 16 | 20 }) {
  return <Drawing size={size} strokeWidth={1.5} aria-hidden style={{ flex: 'none' }} />
}
