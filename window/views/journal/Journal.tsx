import type { JournalLink } from '../../../core/records.ts'
import { Later } from '../../shell/Later.tsx'

export function JournalView(_: { onLink: (link: JournalLink) => void }) {
  return <Later title="shell.view.journal" />
}
