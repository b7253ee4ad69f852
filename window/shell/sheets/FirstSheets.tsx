/*
 * Picks at most one sheet per render, in the order terms, consent, release notes. Accepting or
 * closing one changes the state that the next render reads, and so the following sheet gets its
 * turn.
 */
import { useDesk } from '../../store/state.ts'
import { ConsentSheet } from './ConsentSheet.tsx'
import { NotesSheet } from './ReleaseNotesSheet.tsx'
import { change, useScreen } from '../openScreen.ts'
import { consentPending, termsPending } from './termsAndConsentDue.ts'
import { TermsSheet } from './TermsSheet.tsx'
import { useReleaseNotes } from './releaseNotesDue.ts'

/** What has to be read or answered before the day's work, one sheet after the other. */
export function FirstSheets() {
  // All hooks run before the first return, since React needs the same hooks in the same order at
  // each render.
  const notes = useReleaseNotes()
  const screen = useScreen()
  const terms = useDesk((state) => termsPending(state, screen))
  const consent = useDesk((state) => consentPending(state, screen))
  if (terms) return <TermsSheet onAccepted={() => change({ termsAccepted: true })} />
  if (consent) return <ConsentSheet onClose={() => change({ consentDismissed: true })} />
  if (notes.releases.length + notes.bulletins.length === 0) return null
  return <NotesSheet releases={notes.releases} bulletins={notes.bulletins} onClose={notes.close} />
}
