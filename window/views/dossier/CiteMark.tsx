import { createContext, use } from 'react'
import type { Piece } from '../../../core/siteRecords.ts'
import { CiteMark as Mark } from '../../look/Tag.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import type { OnCite } from './useCitation.ts'
import { REDUCED } from './dossierNavigation.ts'

/** What the marks of a worksheet lead to. */
interface Citing {
  /** The cited pieces that still exist, by the citation's number. */
  cited: ReadonlyMap<number, Piece>
  onCite: OnCite
  onAsk: (question: string) => void
}

export const CitingContext = createContext<Citing>({ cited: new Map(), onCite() {}, onAsk() {} })

/** The number of a citation in a text. It shows where its piece stands beside the page. */
export function CiteMark({ n }: { n: number }) {
  const t = useText()
  const { cited, onCite } = use(CitingContext)
  const piece = cited.get(n)
  return (
    <Mark
      n={n}
      data-cite-mark={n}
      aria-label={
        piece ? t('dossier.worksheet.citedPieceRef', { n, ref: piece.ref }) : t('dossier.worksheet.citedPiece', { n })
      }
      title={piece && `${piece.ref} · ${piece.title}`}
      onMouseEnter={(event) => onCite(n, event.currentTarget)}
      onMouseLeave={() => onCite(null)}
      onFocus={(event) => onCite(n, event.currentTarget)}
      onBlur={() => onCite(null)}
      onClick={() => {
        const item = document.querySelector(`[data-cite-item="${n}"]`)
        item?.scrollIntoView({ block: 'nearest', behavior: REDUCED() ? 'auto' : 'smooth' })
      }}
    />
  )
}
