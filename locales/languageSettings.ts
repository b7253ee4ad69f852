import { texts } from './pair.ts'

// Each text in French, then in English.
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
