// What a model is told in the language that it is to write in: its style, and how to describe commitments and photos.

import type { Language } from '../siteRecords.ts'

export const INSTRUCTIONS_FR = {
  language: 'fr' as Language,
  promptLanguageName: 'French',
  promptVoice:
    'Voice: sober, precise, the register’s French — nouns do the work, no marketing, no exclamation, no markdown. Write in French. Dates as JJ/MM/AAAA in prose, ISO in fields.',

  commitments: {
    descriptionInstruction:
      'Return { commitments: [...] }. Each: description (what, in French, one line), owner (the company or person committing — use the registre’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing registre ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
  },

  reading: {
    unknownNature: 'autre',
    fileLine: (name: string, pages: number) =>
      `Fichier : ${name}. ${pages > 1 ? `${pages} pages, dans l’ordre.` : 'Une page.'}`,
    sceneInstruction:
      'If the image shows a scene rather than a document (a wall, a duct, a delivery), set readable=false and put in text a one-sentence factual description of what the photo shows, in French, without interpretation.',
  },
}

export const INSTRUCTIONS_EN: typeof INSTRUCTIONS_FR = {
  language: 'en',
  promptLanguageName: 'English',
  promptVoice:
    'Voice: sober, precise, the register of a professional site report — nouns do the work, no marketing, no exclamation, no markdown. Write in English. Dates in prose name the month ("17 July 2026"), never a numeric form — 03/09/2026 is two different days to a British and an American reader — and ISO in fields.',

  commitments: {
    descriptionInstruction:
      'Return { commitments: [...] }. Each: description (what, in English, one line), owner (the company or person committing — use the register’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing register ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
  },

  reading: {
    unknownNature: 'other',
    fileLine: (name, pages) => `File: ${name}. ${pages > 1 ? `${pages} pages, in order.` : 'One page.'}`,
    sceneInstruction:
      'If the image shows a scene rather than a document (a wall, a duct, a delivery), set readable=false and put in text a one-sentence factual description of what the photo shows, in English, without interpretation.',
  },
}
