// The meeting that the tutorial is about. Its people are made up; its files, its recording and its draft name them from here.

/** The fictional site that every tutorial is about. */
export const TUTORIAL_SITE = 'Médiathèque des Tilleuls'

/** The fixed day of every tutorial site, on which its meeting is held. */
export const TUTORIAL_DATE = '2026-09-17'

export const TUTORIAL_PEOPLE = {
  coordinator: 'Camille',
  electrician: 'Julien Marceau',
  firm: 'Électricité du Bocage',
} as const

export const TRANSCRIPT_FILE = '04-Reunion-transcription.txt'
export const RECORDING_FILE = '05-Reunion-voix-synthetique.mp3'

const { coordinator, electrician } = TUTORIAL_PEOPLE

/** What the recording says. After a change here, `npm run films -- recording` speaks it anew. */
export const TUTORIAL_TRANSCRIPT = [
  `Réunion fictive — ${TUTORIAL_SITE} — 17 septembre 2026.`,
  `${coordinator}, coordination : Nous confirmons que l’accès piéton côté cour est maintenu pendant les travaux.`,
  `${electrician}, électricité : Je transmettrai le plan d’éclairage du hall le 22 septembre 2026.`,
  `${coordinator} : Merci ${electrician.split(' ')[0]}. Le plan devra être vérifié avant la prochaine réunion.`,
  'La prochaine réunion aura lieu le 24 septembre 2026, sur le chantier.',
].join('\n')
