/*
 * Lays out the settings page and brings a section into view when one is asked for. The request
 * arrives as an id in the props; the effect answers it and reports back, so that the owner can
 * clear it. The sections here get their settings from the store themselves, and the bridge is
 * handed to those that take it as a prop.
 */
import { useEffect } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/models/treatments.ts'
import { PageHead } from '../look/Page.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { useDesk } from '../store/state.ts'
import { AboutSection } from './About.tsx'
import { AccountsSection } from './Accounts.tsx'
import { SectionLinks, goToSection } from './SectionLinks.tsx'
import { ErrorLogSection } from './ErrorLog.tsx'
import { FeedbackSection } from './Feedback.tsx'
import { FirmSection } from './Firm.tsx'
import { DocumentLanguageSection, LanguageSection } from './Languages.tsx'
import { DemoFolderSection } from './DemoFolder.tsx'
import { ModelSection } from './Model.tsx'
import { PrivacySection } from './Privacy.tsx'
import { SitesSection } from './Sites.tsx'
import { TreatmentsSection } from './Treatments.tsx'

export interface SettingsViewProps {
  api: Bridge
  /** The id of the section to scroll to. */
  section: string | null
  /** Only then can the same section be asked for again. */
  onSectionShown: () => void
  /**
   * Passed on to TreatmentsSection untouched, together with its callback.
   */
  openTreatment: Treatment | null
  onTreatmentOpened: () => void
}

export function SettingsView(props: SettingsViewProps) {
  const { api, section, onSectionShown, openTreatment, onTreatmentOpened } = props
  const t = useText()
  const firm = useDesk((state) => state.firm.branding.name)
  const demo = useDesk((state) => state.mode === 'demo')
  // Runs once the sections are in the document, so goToSection can find the id. The effect depends
  // on the id: unless onSectionShown leads to null, asking for the same section again is no change
  // and nothing scrolls. A new callback while the id is still set would scroll once more.
  useEffect(() => {
    if (!section) return
    goToSection(section)
    onSectionShown()
  }, [section, onSectionShown])
  return (
    <div className="scroller">
      <div className="page settings">
        <PageHead over={firm} title={t('settings.title')} />
        <SectionLinks />
        <ModelSection />
        <TreatmentsSection {...{ api, openTreatment, onTreatmentOpened }} />
        <SitesSection />
        {demo && <DemoFolderSection api={api} />}
        <AccountsSection />
        <ErrorLogSection api={api} />
        <LanguageSection />
        <DocumentLanguageSection />
        <FirmSection />
        <AboutSection api={api} />
        <PrivacySection />
        <FeedbackSection api={api} />
      </div>
    </div>
  )
}
