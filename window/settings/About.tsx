/*
 * Shows the app's version and the state of its updates, with buttons to the release notes and the
 * literacy screen. The version is asked of the bridge once the section is mounted, while the
 * update state comes from a shared hook. That state decides which button is offered: restart once
 * an update is downloaded, otherwise a check.
 */
import { useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { openLiteracy, openNotes } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { restartToInstall, useUpdate } from '../store/settings/useUpdate.ts'
import { Section } from './Section.tsx'
import { updateLine } from './describeUpdate.ts'
import './About.css'

/** Which version this is, whether a newer one is on its way, and the doors to what comes with it. */
export function AboutSection({ api }: { api: Bridge }) {
  const t = useText()
  const [update, check] = useUpdate(api)
  // The dash stands in until the bridge has answered.
  const [version, setVersion] = useState('—')
  // The void matters: React takes what an effect returns as its cleanup, and a promise is not one.
  useEffect(() => void api.info().then((info) => setVersion(info.version)), [api])
  const beta = update?.channel === 'beta' ? ` · ${t('settings.update.beta')}` : ''
  // The check button is disabled while a check runs, so a second click cannot start another.
  return (
    <Section id="settings-about" title={t('settings.about.title')} tagline={`Quillbeam Desktop ${version}${beta}`}>
      <p className="setting-line settings-text" role="status">
        {typeset(updateLine(update, t))}
      </p>
      <div className="settings-buttons">
        {update?.downloaded ? (
          <Button kind="main" onClick={() => void restartToInstall(api)}>
            {t('settings.update.restart')}
          </Button>
        ) : (
          <Button disabled={update?.outcome === 'checking'} onClick={() => void check()}>
            {t('settings.update.check')}
          </Button>
        )}
        <Button kind="link" className="about-notes" onClick={openNotes}>
          {t('settings.update.notes')}
        </Button>
      </div>
      <div className="about-literacy">
        <p className="settings-text">{typeset(t('literacy.door.lead'))}</p>
        <div className="settings-buttons">
          <Button onClick={openLiteracy}>{t('literacy.title')}</Button>
        </div>
      </div>
    </Section>
  )
}
