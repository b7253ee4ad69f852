import { copyFileSync, constants, mkdirSync, mkdtempSync } from 'node:fs'
import { join } from 'node:path'

/** A new folder for one tutorial, with the recording of its meeting. */
export function createTutorialFolder(parent: string, audioPath?: string): string {
  mkdirSync(parent, { recursive: true })
  const folder = mkdtempSync(join(parent, 'Quillbeam-Exemple-'))
  if (audioPath) {
    copyFileSync(audioPath, join(folder, '05-Reunion-voix-synthetique.mp3'), constants.COPYFILE_EXCL)
  }
  return folder
}
