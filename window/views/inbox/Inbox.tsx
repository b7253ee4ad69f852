import { Later } from '../../shell/Later.tsx'

export interface InboxViewProps {
  onPiece: (pieceId: string) => void
  onAsk: (question: string) => void
}

export function InboxView(_: InboxViewProps) {
  return <Later title="shell.view.inbox" />
}
