import { useEffect } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { Treatment } from '../../core/routing.ts'
import { FEEDBACK_ADDRESS } from '../../core/settings.ts'
import { PageHead } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'
import { AccountsSection } from './Accounts.tsx'
import { FirmSection } from './Firm.tsx'
import { DocumentLanguageSection, LanguageSection } from './Languages.tsx'
import { ModelSection } from './Model.tsx'
import { PrivacySection } from './Privacy.tsx'
import { Section } from './Section.tsx'
import { SitesSection } from './Sites.tsx'
import { TreatmentsSection } from './Treatments.tsx'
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

export function SettingsView(props: SettingsViewProps) {
  const { api, section, onConnectModel, onAddConnection, openTreatment, onTreatmentOpened } = props
  const t = useText()
  const firm = useDemo((state) => state.firm.branding.name)
  useEffect(() => {
    if (section) document.getElementById(section)?.scrollIntoView()
  }, [section])
  return (
    <div className="scroller">
      <div className="page settings">
        <PageHead over={firm} title={t('settings.title')} />
        <ModelSection onConnectModel={onConnectModel} />
        <TreatmentsSection {...{ api, onAddConnection, openTreatment, onTreatmentOpened }} />
        <SitesSection />
        <AccountsSection />
        <LanguageSection />
        <DocumentLanguageSection />
        <FirmSection />
        <PrivacySection api={api} />
        <Section id="settings-feedback" title={t('settings.feedback.title')}>
          <p className="settings-text">
            {typeset(t('shell.laterFeedback'))} <a href={`mailto:${FEEDBACK_ADDRESS}`}>{FEEDBACK_ADDRESS}</a>
          </p>
        </Section>
      </div>
    </div>
  )
}
