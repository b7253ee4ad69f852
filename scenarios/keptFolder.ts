// A site's folder as a coordinator really keeps one, in its thirteenth week:
//
//   const folder = await writeKeptFolder(app.home)     then answer the dialog of "open a site" with it
//
// It holds KEPT.files readable files. Their workbooks bring KEPT.actions actions; the schedule, the cost sheet and the
// address list bring none. All its days are counted from today.

import { mkdirSync, utimesSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { keptDocuments } from './kept/keptDocuments.ts'
import { keptMails } from './kept/keptMails.ts'
import { dayIn } from './kept/keptFirms.ts'
import { keptWorkbooks } from './kept/keptWorkbooks.ts'

export { dayIn, FIRMS, writtenIn } from './kept/keptFirms.ts'

export const KEPT = {
  name: 'Groupe scolaire Germaine-Tillion — restructuration et extension',
  files: 18,
  actions: 14,
}

/** Writes the folder into `parent`, and answers its path. */
export async function writeKeptFolder(parent: string): Promise<string> {
  const folder = join(parent, KEPT.name)
  for (const { name, age, content } of [...keptWorkbooks(), ...(await keptDocuments()), ...keptMails()]) {
    const path = join(folder, name)
    mkdirSync(dirname(path), { recursive: true })
    writeFileSync(path, content)
    const saved = new Date(`${dayIn(-age)}T17:40:00`)
    utimesSync(path, saved, saved)
  }
  return folder
}
