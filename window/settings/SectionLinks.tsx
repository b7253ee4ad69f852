import { Choice, Choices } from '../look/Choice.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import './SectionLinks.css'

const ANCHORS = [
  ['settings-model', 'settings.anchors.model'],
  ['settings-treatments', 'treatments.anchor'],
  ['settings-sites', 'settings.anchors.sites'],
  ['settings-accounts', 'settings.anchors.accounts'],
  ['settings-firm', 'settings.anchors.firm'],
  ['settings-language', 'settings.anchors.language'],
  ['settings-privacy', 'settings.anchors.privacy'],
  ['settings-log', 'settings.anchors.errorLog'],
  ['settings-feedback', 'settings.anchors.feedback'],
  ['settings-about', 'settings.anchors.about'],
] as const

/** The ways to the sections. They stay in view while the page scrolls. */
export function SectionLinks() {
  const t = useText()
  return (
    <Choices className="settings-anchors" label={t('settings.title')}>
      {ANCHORS.map(([id, label]) => (
        <Choice key={id} text={t(label)} aria-pressed={undefined} onClick={() => goToSection(id)} />
      ))}
    </Choices>
  )
}

/** Brings a section to the top of the page; the Tab key goes on from there. */
export function goToSection(id: string): void {
  const section = document.getElementById(id)
  section?.scrollIntoView()
  if (!section?.contains(document.activeElement)) section?.focus({ preventScroll: true })
}
