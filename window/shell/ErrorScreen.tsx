/*
 * Replaces children that throw while React draws them with a screen that saves and offers a
 * reload. The boundary reports the error and never sets its flag back, so the children do not
 * return within the same page. The replacement tries to save as soon as it mounts, and the outcome
 * picks its sentence and decides whether a reload without saving is offered.
 */
import { Component, type ReactNode, useEffect, useState } from 'react'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { persistNow } from '../store/autosave.ts'
import { reportWindowError } from './windowErrors.ts'
import './ErrorScreen.css'

/** Catches a failure while a screen is drawn. Only a reload leads back. */
export class Boundary extends Component<{ children: ReactNode }, { broken: boolean }> {
  state = { broken: false }

  static getDerivedStateFromError(): { broken: boolean } {
    return { broken: true }
  }

  componentDidCatch(error: unknown): void {
    reportWindowError(error, true)
  }

  render(): ReactNode {
    return this.state.broken ? <ErrorScreen /> : this.props.children
  }
}

/** Nothing is called safe before it is saved. */
function ErrorScreen() {
  const t = useText()
  const [saved, setSaved] = useState<boolean>()

  async function save(): Promise<boolean> {
    // A rejected save becomes false here, so both callers can go by the result without catching
    // anything.
    const done = await persistNow().then(
      () => true,
      () => false,
    )
    setSaved(done)
    return done
  }
  async function reload(): Promise<void> {
    // Each press saves once more, so an earlier failure can still be made good. If it fails again,
    // the page stays.
    if (await save()) location.reload()
  }
  useEffect(() => void save(), [])

  return (
    <main className="broken" role="alert">
      {saved !== undefined && <p>{typeset(t(saved ? 'shell.broken' : 'shell.brokenUnsaved'))}</p>}
      <p className="broken-buttons">
        <Button kind="main" onClick={() => void reload()}>
          {t('shell.reload')}
        </Button>
        {saved === false && (
          <Button kind="plain" onClick={() => location.reload()}>
            {t('shell.reloadUnsaved')}
          </Button>
        )}
      </p>
    </main>
  )
}
