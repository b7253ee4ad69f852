/*
 * Holds the spoken text of the tutorial films by film and language, and builds the base name that
 * a film's video and captions share. The same two keys, film and language, select the sentences
 * and form the name, so a film's text and its files stay matched. Unlike the catalogue's French
 * and English pairs, the two languages are separate lists here, and the compiler does not check
 * that they have equally many sentences or that these correspond by position.
 */
import type { Language } from './text.ts'

/**
 * Each member is both a required key of NARRATION, so a new one does not compile until it has
 * sentences in every language, and a part of the file names, so renaming one renames its files.
 * The closing sentence of 'report' announces the film about opening a folder, so 'dossier' has to
 * follow it.
 */
export type Film = 'dossier' | 'report'

/** What the tutorial's films say, sentence by sentence. After a change here, `npm run films` makes them anew. */
export const NARRATION: Record<Film, Record<Language, string[]>> = {
  dossier: {
    fr: [
      'Ouvrez le dossier de votre chantier, tel qu’il est, et laissez Quillbeam le lire.',
      'Le dossier apparaît dans l’application ; vos fichiers restent à leur place.',
      'Chaque pièce est lue, et le fil du chantier les range jour par jour.',
      'Une pièce montre son texte tel qu’il a été lu, et son fichier est à un clic.',
      'Le classeur de suivi devient le registre : chaque action garde sa référence.',
      'Le dossier est prêt : posez-lui votre première question.',
    ],
    en: [
      'Open your site’s folder, just as it is, and let Quillbeam read it.',
      'The folder shows in the application; your files stay where they are.',
      'Every document is read, and the feed sorts them day by day.',
      'A document shows its text as it was read, and its file is one click away.',
      'The folder’s workbook becomes the register: each action keeps its reference.',
      'The dossier is ready: ask it your first question.',
    ],
  },
  report: {
    fr: [
      'Avec Quillbeam, la réunion enregistrée devient le compte-rendu diffusé depuis votre boîte.',
      'Le tiroir des comptes-rendus garde chaque réunion, figée à la diffusion, avec son empreinte.',
      'Un nouveau compte-rendu enregistre la réunion, ou reçoit la transcription collée d’une réunion en ligne.',
      'Quillbeam transcrit, attribue la parole et rédige ; vous relisez et vous corrigez.',
      'Diffusez depuis votre boîte : le PDF part à chaque participant, et le document est figé.',
      'Le registre suit la réunion.',
      'Le film suivant montre comment ouvrir le dossier d’un chantier.',
    ],
    en: [
      'With Quillbeam, the recorded meeting becomes the report issued from your own mailbox.',
      'The reports drawer keeps every meeting, frozen at issue, with its fingerprint.',
      'A new report records the meeting, or takes the pasted transcript of an online meeting.',
      'Quillbeam transcribes, attributes the speakers and drafts the report; you review and correct it.',
      'Issue it from your mailbox: the PDF goes to every participant, and the document is frozen.',
      'The register follows the meeting.',
      'The next film shows how to open a site’s folder.',
    ],
  },
}

/** The name of a film's MP4 file and of its captions, without their endings. */
export function filmName(film: Film, language: Language): string {
  // For example, 'report' with 'fr' gives tutorial-report-fr, to which the caller adds the ending.
  return `tutorial-${film}-${language}`
}
