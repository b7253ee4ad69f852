/*
 * Offers three ways into the tutorial: a fresh example, the user's own site, or the newest example
 * already in the catalogue. Starting and resuming both go through begin, which shows the tutorial
 * view and hands the work to the runner given by the parent. While that runner is busy, these
 * three buttons are off.
 */
import { FolderOpen } from 'lucide-react'
import type { CatalogEntry } from '../../bridge/bridgeRecords.ts'
import { Button } from '../look/Button.tsx'
import { PageHead } from '../look/Page.tsx'
import { typeset } from '../look/typeset.tsx'
import { openLiteracy, show } from '../shell/openScreen.ts'
import { bridge } from '../store/bridge.ts'
import { newTutorial } from '../store/demo/startTutorial.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { openSite } from '../store/opening/openArchiveOrDeleteSite.ts'
import { type DeskState, useDesk } from '../store/state.ts'
import { FourSteps } from './TutorialSteps.tsx'
import type { Runner } from './runner.ts'
import './TutorialWelcome.css'

interface WelcomeProps {
  runner: Runner
  /**
   * Called directly by its button, without the runner, so its progress and failure do not show in
   * busy.
   */
  onOwn: () => void
}

/** The tutorial before its example site is open. */
export function TutorialWelcome({ runner: { busy, run }, onOwn }: WelcomeProps) {
  const t = useText()
  // Without a native bridge the first two buttons are off and a notice appears at the foot.
  // Resuming does not depend on it.
  const { native } = bridge()
  const last = useDesk(lastExample)

  /** On the demonstration site the tutorial stands in for any view, which would come to the front with the example. */
  function begin(openExample: () => Promise<void>): void {
    show('tutorial')
    run(openExample)
  }

  return (
    <>
      <PageHead over={t('tutorial.label')} title={t('tutorial.title')} intro={t('tutorial.intro')} />
      <FourSteps current={null} />
      <div className="tutorial-buttons tutorial-start">
        <Button kind="main" disabled={busy || !native} onClick={() => begin(newTutorial)}>
          {t('tutorial.start')}
        </Button>
        <Button icon={FolderOpen} disabled={busy || !native} onClick={onOwn}>
          {t('tutorial.own')}
        </Button>
        {last && (
          <Button disabled={busy} onClick={() => begin(() => openSite(last.id))}>
            {t('tutorial.resume')}
          </Button>
        )}
      </div>
      <p className="tutorial-note">{typeset(t('tutorial.location'))}</p>
      <p className="tutorial-note">
        {typeset(t('literacy.door.lead'))}{' '}
        <Button kind="link" onClick={openLiteracy}>
          {t('literacy.door.action')}
        </Button>
      </p>
      {!native && <p className="tutorial-notice">{typeset(t('tutorial.native'))}</p>}
    </>
  )
}

/** The example that was created last, whichever was opened last. */
function lastExample({ catalog }: DeskState): CatalogEntry | undefined {
  // The later createdAt sorts first, so index 0 is the newest. Without any tutorial entry the
  // result is undefined and the resume button is not drawn. The entry is the catalogue's own
  // object, not a copy, so the selector gives the same reference while the catalogue stays the
  // same.
  return catalog.filter(({ tutorial }) => tutorial).toSorted((a, b) => (a.createdAt < b.createdAt ? 1 : -1))[0]
}
