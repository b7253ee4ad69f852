import { texts } from './pair.ts'

// The language of the application, as `language.…`. Each text in French, then in English.
export const languageSettings = texts({
  title: ['Langue', 'Language'],
  hint: [
    'La langue de l’application — menus, écrans, réglages. La langue dans laquelle partent vos documents se règle juste en dessous.',
    'The language of the application — menus, screens, settings. The language your documents go out in is set just below.',
  ],
  auto: ['Comme le système', 'Same as the system'],
  // Each language is named in itself.
  fr: ['Français', 'Français'],
  en: ['English', 'English'],
})

// `settings.…`: the language of the documents.
export const documentLanguage = texts({
  'documentLanguage.title': ['Langue des documents', 'Language of the documents'],
  'documentLanguage.auto': ['Comme l’application', 'Same as the application'],
  'documentLanguage.hint': [
    'La langue dans laquelle partent vos documents — comptes-rendus, relances, feuilles de travail —, quelle que soit celle de l’application : on peut travailler en anglais et diffuser en français. Un compte-rendu déjà diffusé garde la langue dans laquelle il a été écrit.',
    'The language your documents go out in — reports, reminders, worksheets — whatever the application’s own: you can work in English and issue French reports. A report already issued keeps the language it was written in.',
  ],
})
