import type { FileRevision, DossierFile, IndexedFile } from './intakeRecords.ts'
import type { Piece } from './siteRecords.ts'

/** What was found out about one state of a file is never told of another one. */
export function revisionOf({
  path,
  date,
  size,
  text,
}: Pick<IndexedFile, 'path' | 'date' | 'size' | 'text'>): FileRevision {
  return `${path}|${date}|${size}|${textDigest(text)}`
}

/** The state of the file that a piece was made from; none for a piece without a file, or that does not tell. */
export function dossierFile({ href, revision, modified, outOfReach }: Piece): DossierFile | undefined {
  const [date, size] = revision?.split('|').slice(-3) ?? []
  return href && date && !outOfReach ? { path: href, date: modified ?? date, size: Number(size) } : undefined
}

/** Whether a text was found in the file itself, before its pages were looked at. */
export function hasOwnText({ revision }: Pick<Piece, 'revision'>): boolean {
  return revision !== undefined && !revision.endsWith(`|${textDigest('')}`)
}

/** What two revisions of a file have in common. Its path is left aside: a site's folder may have moved. */
export function compareRevisions(one: FileRevision, other: FileRevision): 'same' | 'same-text' | 'different' {
  const [a, b] = [one, other].map((revision) => revision.split('|').slice(-3))
  if (a!.join('|') === b!.join('|')) return 'same'
  return a![2] === b![2] ? 'same-text' : 'different'
}

/** FNV-1a over the characters as they stand in memory, 32 bits. */
export function textDigest(text: string): string {
  let hash = 2166136261
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619)
  return (hash >>> 0).toString(16).padStart(8, '0')
}
