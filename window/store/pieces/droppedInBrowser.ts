/*
 * Makes an index record from a name and a size alone. guessKind looks for a kind in the name, and
 * nominalFile derives the page count from that kind and the size, leaving path, date and text
 * empty.
 */
import type { IndexedFile } from '../../../core/intakeRecords.ts'
import type { PieceKind } from '../../../core/pieceKinds.ts'

// What an ordinary browser knows of a dropped file: its name and its size.

export function nominalFile(name: string, size: number): IndexedFile {
  const kind = guessKind(name)
  return {
    name,
    path: '',
    size,
    date: '',
    ext: /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? '',
    kind,
    text: '',
    pages: kind === 'photos' ? 1 : Math.max(1, Math.round(size / 90_000)),
    toRead: true,
  }
}

/**
 * \b counts ASCII letters only and would find "cr" in "crépi"; here é is a letter too.
 */
const word = (text: string) => new RegExp(`(?<!\\p{L}|\\d)(?:${text})(?!\\p{L}|\\d)`, 'u')

/** Tried in this order; "_" and "-" count as spaces. */
const KINDS: [RegExp, PieceKind][] = [
  [/\.(?:jpe?g|png|heic|webp|tiff?)$/, 'photos'],
  [/\.(?:eml|msg)$/, 'email'],
  [word('cr|compte rendu'), 'report'],
  [/planning|gantt|calendrier/, 'schedule'],
  [/cctp|ccap|march[eé]|dpgf|devis|contrat|contracts?\b/, 'contract'],
  [word('pv'), 'pv'],
  [/proc[eè]s|essai|contr[oô]le/, 'pv'],
  [word('bl'), 'doe'],
  [/doe|r[eé]colement|bordereau/, 'doe'],
  [/plan|exe|coupe|fa[cç]ade|d[eé]tail|calepin/, 'plan'],
]

export function guessKind(name: string): PieceKind {
  // "CR-chantier_12.pdf" becomes "cr chantier 12.pdf", so "compte_rendu" also matches "compte
  // rendu".
  const words = name.normalize('NFC').toLowerCase().replace(/[_-]+/g, ' ')
  // The first match wins: "RE: planning.msg" is an email before "planning" can make it a schedule.
  return KINDS.find(([pattern]) => pattern.test(words))?.[1] ?? 'note'
}
