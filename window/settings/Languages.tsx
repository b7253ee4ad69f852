/*
 * Offers two separate language choices, one for the interface and one for documents. Each section
 * reads its own field of the settings and writes it as soon as an option is chosen, with no button
 * to save.
 */
import { OneOf } from '../look/Choice.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { useDesk } from '../store/state.ts'
import { Section } from './Section.tsx'

/** The language of the application. */
export function LanguageSection() {
  const t = useText()
  // Null is a choice in its own right, the automatic one, and not a sign that the setting has yet
  // to load.
  const language = useDesk((state) => state.settings.language)
  return (
    <Section id="settings-language" title={t('language.title')}>
      <OneOf
        label={t('language.title')}
        options={[
          { value: null, text: t('language.auto') },
          { value: 'fr', text: t('language.fr') },
          { value: 'en', text: t('language.en') },
        ]}
        value={language}
        onChoose={(chosen) => void setSettings({ language: chosen })}
      />
      <p className="settings-hint">{typeset(t('language.hint'))}</p>
    </Section>
  )
}

/** The language of what the user sends out. */
export function DocumentLanguageSection() {
  const t = useText()
  // Independent of the interface: screens in English can go with documents in French. Only this
  // key is passed to setSettings, so a choice here does not carry the other along.
  const language = useDesk((state) => state.settings.documentLanguage)
  return (
    <Section id="settings-document-language" title={t('settings.documentLanguage.title')}>
      <OneOf
        label={t('settings.documentLanguage.title')}
        options={[
          { value: null, text: t('settings.documentLanguage.auto') },
          { value: 'fr', text: t('language.fr') },
          { value: 'en', text: t('language.en') },
        ]}
        value={language}
        onChoose={(chosen) => void setSettings({ documentLanguage: chosen })}
      />
      <p className="settings-hint">{typeset(t('settings.documentLanguage.hint'))}</p>
    </Section>
  )
}
