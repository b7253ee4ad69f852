// What worksheets say of the commitments found in pieces, and how a model is asked for them.

export const COMMITMENTS_FR = {
  descriptionInstruction:
    'Return { commitments: [...] }. Each: description (what, in French, one line), owner (the company or person committing — use the registre’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing registre ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
  empty: {
    noPieces: 'Aucune pièce au dossier.',
    noneCarry: 'Aucune pièce du dossier ne porte d’engagement à relever.',
    noResult: 'Aucun résultat d’extraction des engagements n’est disponible pour les pièces du dossier.',
    nonePending: 'Aucun engagement extrait en attente d’inscription au registre.',
  },
  partialResult: 'Certaines pièces n’ont pas de résultat d’extraction des engagements.',
  caveat: {
    noResult:
      'Aucun résultat d’extraction des engagements n’est disponible : la comparaison ne porte que sur ce que les textes disent directement.',
    partial: 'Certaines pièces n’ont pas de résultat d’extraction des engagements : la comparaison ne les couvre pas.',
  },
  postponeReason: (source: 'email' | 'visit', author: string) =>
    `${source === 'email' ? 'engagement écrit' : 'engagement relevé en visite'} — ${author}`,
}

export const COMMITMENTS_EN: typeof COMMITMENTS_FR = {
  descriptionInstruction:
    'Return { commitments: [...] }. Each: description (what, in English, one line), owner (the company or person committing — use the register’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing register ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
  empty: {
    noPieces: 'No document in the project folder.',
    noneCarry: 'No document in the project folder carries a commitment to extract.',
    noResult: 'No commitment extraction result is available for the documents in the project folder.',
    nonePending: 'No extracted commitment is waiting to be recorded in the register.',
  },
  partialResult: 'Some documents have no commitment extraction result.',
  caveat: {
    noResult: 'No commitment extraction result is available: the comparison covers only what the texts say directly.',
    partial: 'Some documents have no commitment extraction result: the comparison does not cover them.',
  },
  postponeReason: (source, author) =>
    `${source === 'email' ? 'written commitment' : 'commitment noted on site'} — ${author}`,
}
