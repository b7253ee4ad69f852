/*
 * Holds the release notes as plain data in French and English, with no logic of its own. A note is
 * one version with its day and a list of items, and each item carries its kind and the same
 * message in both languages. NotesSheet renders notes of this shape: version and day become a
 * heading or a line in the foot, the kind becomes a tag, and the interface language selects the
 * text. It does not sort, so the order of the array reaches the screen and a new version belongs
 * at the top.
 */
import type { IsoDay } from '../../../core/siteRecords.ts'

/**
 * The version is also the key of its section in NotesSheet, so it may appear only once. Numbers
 * may be skipped: the entry after 0.3.4 is 0.3.2. Compared as strings, versions go wrong once a
 * part has two digits, because '10' sorts before '9'.
 */
export interface ReleaseNote {
  /** Three whole numbers joined by dots. */
  version: string
  /**
   * Goes through `formatDay` before it is shown. Versions may share a day, as the five entries
   * from 0.3.6 down to 0.3.1 do, so the day can neither identify a release nor put releases in
   * order.
   */
  date: IsoDay
  /**
   * Shown in this order and not grouped by kind: 0.6.0 runs corrige, mieux, corrige, corrige,
   * mieux. An empty list would leave a heading with nothing under it.
   */
  items: ReleaseItem[]
}

/**
 * Both languages are required, so an item that lacks one does not compile. Only the film is
 * optional, and without it the item is shown as text with no link.
 */
interface ReleaseItem {
  /**
   * Completes the text key `notes.kind.…`, so a new kind needs a text under that key as well.
   * Bulletins use the key ending in `avis`, which is not a kind of item.
   */
  kind: 'nouveau' | 'mieux' | 'corrige'
  /**
   * Also the React key of the item, whatever the interface language, so two items of one release
   * must not have the same French text.
   */
  fr: string
  /**
   * The names `fr` and `en` have to match the language codes, since NotesSheet reads
   * `item[language]`. A further interface language would need a field of its own here.
   */
  en: string
  /** The id of a tutorial film that shows the change. */
  film?: string
}

/** What each version brought, the newest first. */
export const RELEASES: ReleaseNote[] = [
  {
    version: '0.6.0',
    date: '2026-09-28',
    items: [
      {
        kind: 'corrige',
        fr: 'Une action reportée deux fois dans la même réunion ne compte plus qu’un seul report.',
        en: 'An action postponed twice in the same meeting now counts as one postponement.',
      },
      {
        kind: 'mieux',
        fr: 'Un chantier de plusieurs milliers de pièces s’ouvre et s’enregistre sans faire attendre.',
        en: 'A site with several thousand documents opens and saves without keeping you waiting.',
      },
      {
        kind: 'corrige',
        fr: 'Fermer la fenêtre pendant une diffusion attend la fin de l’envoi.',
        en: 'Closing the window while a report is being sent now waits for the sending to end.',
      },
      {
        kind: 'corrige',
        fr: 'Les dates des classeurs où le mois vient en premier ne sont plus devinées : Quillbeam vous demande.',
        en: 'Dates in workbooks that may put the month first are no longer guessed: Quillbeam asks you.',
      },
      {
        kind: 'mieux',
        fr: 'La recherche (⌘K) trouve aussi les feuilles de travail et les actions du registre.',
        en: 'Search (⌘K) also finds worksheets and the actions of the register.',
      },
    ],
  },
  {
    version: '0.5.0',
    date: '2026-09-21',
    items: [
      {
        kind: 'nouveau',
        fr: 'L’interface existe en anglais. Les documents gardent leur propre langue, à choisir dans les Réglages.',
        en: 'The interface is available in English. Documents keep a language of their own, which you choose in Settings.',
      },
      {
        kind: 'nouveau',
        fr: 'Un chantier terminé s’archive : il reste consultable, et plus rien n’y change.',
        en: 'A finished site can be archived: it stays readable, and nothing in it changes any more.',
      },
      {
        kind: 'nouveau',
        fr: 'Chaque traitement peut avoir son propre modèle, sur ce poste ou chez le fournisseur de votre choix.',
        en: 'Each treatment can have a model of its own, on this machine or with the provider you choose.',
      },
      {
        kind: 'nouveau',
        fr: 'La prise en main vous fait rédiger un premier compte-rendu sur un chantier d’exemple.',
        en: 'Getting started walks you through a first report on an example site.',
      },
      {
        kind: 'corrige',
        fr: 'Un dossier déplacé se reconnecte sans perdre ses feuilles ni son registre.',
        en: 'A folder that has moved can be reconnected without losing its worksheets or its register.',
      },
    ],
  },
  {
    version: '0.4.0',
    date: '2026-09-17',
    items: [
      {
        kind: 'nouveau',
        fr: 'La boîte Microsoft 365 du cabinet peut être liée au chantier : les messages arrivent au dossier.',
        en: 'The firm’s Microsoft 365 mailbox can be linked to a site: its messages arrive in the dossier.',
      },
      {
        kind: 'corrige',
        fr: 'Les pièces jointes d’un message ne sont plus enregistrées deux fois.',
        en: 'A message’s attachments are no longer saved twice.',
      },
    ],
  },
  {
    version: '0.3.6',
    date: '2026-09-16',
    items: [
      {
        kind: 'corrige',
        fr: 'Les scans de plusieurs pages sont lus jusqu’à la dernière.',
        en: 'Scans of several pages are read to the last one.',
      },
    ],
  },
  {
    version: '0.3.5',
    date: '2026-09-16',
    items: [
      {
        kind: 'corrige',
        fr: 'Le PDF d’un compte-rendu ne coupe plus une ligne de tableau entre deux pages.',
        en: 'A report’s PDF no longer cuts a table row between two pages.',
      },
    ],
  },
  {
    version: '0.3.4',
    date: '2026-09-16',
    items: [
      {
        kind: 'corrige',
        fr: 'Un fichier renommé dans le dossier garde sa place dans le fil du chantier.',
        en: 'A file renamed in the folder keeps its place in the site’s feed.',
      },
    ],
  },
  {
    version: '0.3.2',
    date: '2026-09-16',
    items: [
      {
        kind: 'corrige',
        fr: 'L’application démarre aussi quand le dernier dossier ouvert est sur un disque débranché.',
        en: 'The application also starts when the last folder you opened is on a disk that is unplugged.',
      },
    ],
  },
  {
    version: '0.3.1',
    date: '2026-09-16',
    items: [
      {
        kind: 'nouveau',
        fr: 'Enregistrez la réunion depuis Quillbeam : le compte-rendu se rédige à partir de ce qui a été dit.',
        en: 'Record the meeting in Quillbeam: the report is drafted from what was said.',
      },
      {
        kind: 'nouveau',
        fr: 'Les relances se préparent d’elles-mêmes ; vous les relisez, puis vous les envoyez.',
        en: 'Reminders are prepared for you; you read them, then you send them.',
      },
      {
        kind: 'mieux',
        fr: 'Chaque phrase d’une feuille montre la pièce d’où elle vient.',
        en: 'Every sentence of a worksheet shows the document it comes from.',
      },
      {
        kind: 'corrige',
        fr: 'Une action soldée ne revient plus dans les points en retard.',
        en: 'A closed action no longer comes back among the late points.',
      },
      {
        kind: 'corrige',
        fr: 'Les accents des messages Outlook anciens s’affichent correctement.',
        en: 'Accents in older Outlook messages are shown correctly.',
      },
      {
        kind: 'corrige',
        fr: 'Le registre exporté s’ouvre dans Excel avec de vraies dates.',
        en: 'The exported register opens in Excel with real dates.',
      },
      {
        kind: 'mieux',
        fr: 'Le fil du chantier sépare ce qui est à venir de ce qui est passé.',
        en: 'The site’s feed separates what is to come from what has passed.',
      },
    ],
  },
]
