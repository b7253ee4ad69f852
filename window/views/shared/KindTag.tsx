import type { PieceKind } from '../../../core/pieceKinds.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import './KindTag.css'

/** The two letters of a piece's kind, which is named under the pointer. */
export function KindTag({ kind }: { kind: PieceKind }) {
  const t = useText()
  return (
    <span className="kind-tag" title={t(`labels.pieceKind.${kind}`)}>
      {t(`labels.pieceTag.${kind}`)}
    </span>
  )
}
