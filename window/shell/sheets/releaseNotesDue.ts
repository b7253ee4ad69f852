/*
 * Gathers the release notes and bulletins for the sheet in React state and records on closing what
 * was seen. An effect waits for the settings, the version and the user's answers, then works out
 * the releases once and the bulletins at every further run, appending both to what is already
 * shown. `decided` and `presented` are refs, so they outlast renders without causing any.
 */
import { useEffect, useRef, useState } from 'react'
import type { Bulletin } from '../../../bridge/bridgeRecords.ts'
import { bridge } from '../../store/bridge.ts'
import { setSettings } from '../../store/settings/saveSettings.ts'
import { useDesk } from '../../store/state.ts'
import { bulletinsFor, notesSince } from './releasesAndBulletins.ts'
import { type ReleaseNote, RELEASES } from './releaseNotes.ts'
import { change, useScreen } from '../openScreen.ts'
import { isAsked } from './termsAndConsentDue.ts'

interface Notes {
  releases: ReleaseNote[]
  bulletins: Bulletin[]
}

const NOTHING: Notes = { releases: [], bulletins: [] }

/** Decides what the sheet of release notes and bulletins holds, and remembers what was seen. */
export function useReleaseNotes() {
  const ready = useDesk((state) => state.ready)
  const { termsAccepted, telemetryConsent, notesSeenVersion, bulletinsRead } = useDesk((state) => state.settings)
  const { consentDismissed, notes: wanted } = useScreen()
  const answered = consentDismissed || telemetryConsent !== null
  const { version, published } = usePublished()
  const [shown, setShown] = useState(NOTHING)
  const decided = useRef(false)
  const presented = useRef(new Set<string>())

  useEffect(() => {
    if (!ready || version === undefined) return
    // Runs that stop at the terms or the consent leave `decided` false, so the releases are still
    // worked out once the user has answered.
    const first = !decided.current
    if (!bridge().native) {
      decided.current = true
      if (first && isAsked('notes')) setShown({ releases: RELEASES.slice(0, 1), bulletins: [] })
      return
    }
    if (!termsAccepted || !answered) return
    decided.current = true
    // With no version seen yet, the one in which the terms were accepted counts: accepted in 0.5.0
    // and running 0.6.0, the user gets what came after 0.5.0.
    const previous = notesSeenVersion ?? termsAccepted.appVersion
    const releases = first && previous !== version ? notesSince(RELEASES, previous, version) : []
    // Ids reach `bulletinsRead` only on closing, while each published list runs the effect again.
    // Without `presented` the same bulletin would be appended twice.
    const bulletins = bulletinsFor(published, version, [...bulletinsRead, ...presented.current])
    for (const { id } of bulletins) presented.current.add(id)
    if (releases.length + bulletins.length > 0) {
      setShown((before) => ({
        releases: [...before.releases, ...releases],
        bulletins: [...before.bulletins, ...bulletins],
      }))
    } else if (first && notesSeenVersion !== version) void setSettings({ notesSeenVersion: version })
  }, [ready, version, published, termsAccepted, answered, notesSeenVersion, bulletinsRead])

  // A version without an entry of its own falls back on the first of the list.
  const running = RELEASES.find((note) => note.version === version) ?? RELEASES[0]
  return {
    releases: wanted && running ? [running] : shown.releases,
    bulletins: shown.bulletins,
    close() {
      change({ notes: false })
      setShown(NOTHING)
      if (!bridge().native || version === undefined) return
      const read = shown.bulletins.map(({ id }) => id)
      void setSettings({ notesSeenVersion: version, bulletinsRead: [...new Set([...bulletinsRead, ...read])] })
    },
  }
}

/** The running version, and the bulletins that the main part knows. */
function usePublished() {
  const [version, setVersion] = useState<string>()
  const [published, setPublished] = useState<Bulletin[]>([])
  useEffect(() => {
    void bridge()
      .info()
      .then((info) => setVersion(info.version))
    void bridge().bulletins().then(setPublished)
    return bridge().onBulletins(setPublished)
  }, [])
  return { version, published }
}
