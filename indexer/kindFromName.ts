import { extname } from 'node:path'
import { EXT_IMAGE } from '../core/acceptedFiles.ts'
import type { PieceKind } from '../core/pieceKinds.ts'

/** What a file's name says of it. The order matters: a "planning" is no plan, and "PV de réunion" is a report. */
export function guessKind(fileName: string): PieceKind {
  // A Mac takes the accents of a name apart.
  const name = fileName.normalize('NFC').toLowerCase().replace(/[_-]+/g, ' ')
  const ext = extname(name)
  if (EXT_IMAGE.has(ext)) return 'photos'
  if (ext === '.eml' || ext === '.msg') return 'email'
  if (
    /\b(cr\d*|compte rendu|reunion|réunion|site meeting|minutes)\b/.test(name) &&
    (!/\bpv\b/.test(name) || /\bpv de r[eé]union\b/.test(name))
  ) {
    return 'report'
  }
  if (/planning|gantt|calendrier|phasage/.test(name)) return 'schedule'
  // In English, March is a month and a contractor no contract.
  if (/cctp|ccap|march[eé]|dpgf|devis|contrat|contracts?\b|avenant/.test(name)) return 'contract'
  if (/\bpv\b|proc[eè]s|essai|contr[oô]le|r[eé]ception/.test(name)) return 'pv'
  if (/doe|r[eé]colement|bordereau|livraison|\bbl\b/.test(name)) return 'doe'
  if (/plan|exe|coupe|fa[cç]ade|d[eé]tail|calepin|carnet/.test(name)) return 'plan'
  return 'note'
}
