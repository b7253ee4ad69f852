import type { PageImage } from '../../core/intakeRecords.ts'
import type { Language } from '../../core/records.ts'

/** The main part's client of the process that reads files. */
export interface Indexer {
  pages(path: string, maxPages?: number): Promise<PageImage[]>
  ocr(
    images: PageImage[],
    cache: string,
    language: Language,
    langPath?: string,
  ): Promise<{ text: string; confidence: number }>
  stop(): void
}

// There is no such process yet. This is the place where its client goes.
export const indexer = null as Indexer | null
