import { constants, copyFileSync, mkdirSync, mkdtempSync, readdirSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import {
  RECORDING_FILE,
  TRANSCRIPT_FILE,
  TUTORIAL_DATE,
  TUTORIAL_PEOPLE,
  TUTORIAL_SITE,
  TUTORIAL_TRANSCRIPT,
} from '../../core/demo/tutorialMeeting.ts'

/** A new folder for one tutorial: its four texts, and the recording of its meeting. */
export function createTutorialFolder(parent: string, audioPath?: string): string {
  mkdirSync(parent, { recursive: true })
  const folder = mkdtempSync(join(parent, 'Quillbeam-Exemple-'))
  for (const [name, text] of TUTORIAL_FILES) writeFileSync(join(folder, name), text, { flag: 'wx' })
  if (audioPath) copyFileSync(audioPath, join(folder, RECORDING_FILE), constants.COPYFILE_EXCL)
  // The dossier files them by their day, and the example lives on its own.
  const noon = new Date(`${TUTORIAL_DATE}T12:00:00`)
  for (const name of readdirSync(folder)) utimesSync(join(folder, name), noon, noon)
  return folder
}

const { coordinator, electrician, firm } = TUTORIAL_PEOPLE

const TUTORIAL_FILES = new Map([
  [
    '01-Lisez-moi.txt',
    [
      "CHANTIER D'EXEMPLE QUILLBEAM — DONNÉES FICTIVES",
      'Ces fichiers ne servent qu’à apprendre : aucun email n’est nécessaire.',
      'Le brouillon fourni est préparé à l’avance, il n’est pas généré par un modèle.',
      'Vérifiez le responsable de l’action avec la transcription, puis exportez le PDF.',
      'Les documents de travail restent en français, même quand l’interface est en anglais.',
    ].join('\n'),
  ],
  [
    '02-Compte-rendu-precedent.txt',
    [
      `CHANTIER D'EXEMPLE — ${TUTORIAL_SITE}`,
      'Réunion du 10 septembre 2026',
      'La coordination des travaux du hall est à préparer. L’accès piéton doit rester praticable.',
      'À confirmer à la prochaine réunion : qui remet le plan d’éclairage, et à quelle date.',
    ].join('\n'),
  ],
  [
    '03-Intervenants.txt',
    [
      'DONNÉES FICTIVES',
      `${coordinator} — Coordination OPC`,
      `${electrician} — ${firm} — Lot ELEC`,
      'Aucune adresse email : ce chantier sert à apprendre.',
    ].join('\n'),
  ],
  [TRANSCRIPT_FILE, TUTORIAL_TRANSCRIPT],
])
