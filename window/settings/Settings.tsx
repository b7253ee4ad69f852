import { useEffect } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/routing.ts'
import { PageHead } from '../look/Page.tsx'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'
import { FirmSection } from './Firm.tsx'
import { DocumentLanguageSection, LanguageSection } from './Languages.tsx'
import { LocalOnly } from './LocalOnly.tsx'
import { Section } from './Section.tsx'
import { SitesSection } from './Sites.tsx'
import './Settings.css'

export interface SettingsViewProps {
  api: Bridge
  /** The id of the section to scroll to. */
  section: string | null
  onConnectModel: () => void
  /** Connects a model for one treatment. */
  onAddConnection: (treatment: Treatment) => void
  openTreatment: Treatment | null
  onTreatmentOpened: () => void
  onNotes: () => void
  onLiteracy: () => void
}

export function SettingsView({ section }: SettingsViewProps) {
  const t = useText()
  const firm = useDemo((state) => state.firm.branding.name)
  useEffect(() => {
    if (section) document.getElementById(section)?.scrollIntoView()
  }, [section])
  return (
    <div className="scroller">
      <div className="page settings">
        <PageHead over={firm} title={t('settings.title')} />
        <SitesSection />
        <LanguageSection />
        <DocumentLanguageSection />
        <FirmSection />
        <Section id="settings-privacy" title={t('settings.privacy.title')}>
          <LocalOnly />
        </Section>
      </div>
    </div>
  )
}
