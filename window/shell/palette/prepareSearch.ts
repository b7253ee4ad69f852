import { useEffect, useState } from 'react'
import type { Piece } from '../../../core/siteRecords.ts'
import { foldAhead } from '../../../core/search/search.ts'

/** So long may the search prepare itself at a stretch: nobody notices it, whatever they are doing. */
const STRETCH_MS = 8

/** Prepares the search of these pieces bit by bit, and tells when a search finds all of them ready. */
export function useFolded(pieces: readonly Piece[]): boolean {
  const [folded, setFolded] = useState<readonly Piece[]>()
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const goOn = (): void => {
      const end = performance.now() + STRETCH_MS
      if (foldAhead(pieces, () => performance.now() < end)) setFolded(pieces)
      else timer = setTimeout(goOn)
    }
    goOn()
    return () => clearTimeout(timer)
  }, [pieces])
  return folded === pieces
}
