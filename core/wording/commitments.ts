// How a model is asked for the commitments in a piece.

export const COMMITMENTS_FR = {
  descriptionInstruction:
    'Return { commitments: [...] }. Each: description (what, in French, one line), owner (the company or person committing — use the registre’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing registre ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
}

export const COMMITMENTS_EN: typeof COMMITMENTS_FR = {
  descriptionInstruction:
    'Return { commitments: [...] }. Each: description (what, in English, one line), owner (the company or person committing — use the register’s owner spelling when it is the same party), deadline (ISO date or null), tradeCode (from the list or null), actionRef (an existing register ref this concerns, or null), disposition, citation (the exact sentence of the piece).',
}
