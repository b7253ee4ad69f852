/*
 * Lists the connections with something left to decide and opens their review. The rows come from
 * the routing in the settings, so a change there redraws them. A row tells how far its connection
 * is used, offers removal only if it is not in service, and leaves the review to a button that
 * other screens can use too. That button passes the review it finds to whatever function the
 * OpenReview context provides.
 */
import { createContext, use, useState } from 'react'
import { isInService, withinReach } from '../../core/models/routeTreatments.ts'
import { type Connection, emptyRouting, type Routing } from '../../core/models/treatments.ts'
import type { ModelRecord } from '../../core/settings.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { providerName } from '../store/models/modelStatus.ts'
import { accessName } from '../store/models/describeConnection.ts'
import { useDesk } from '../store/state.ts'
import { connectionFor, proposedTo } from './proposeConnection.ts'
import { removeConnection } from './removeConnection.ts'
import { type Review, reviewOf } from './reviewActivation.ts'
import { useShown } from './useShown.ts'
import './SavedConnections.css'

/** Shows a review. A page that was opened for one treatment has none. */
export const OpenReview = createContext<((review: Review) => void) | null>(null)

/**
 * The connections that wait for the user's word. A provider shows a key only once: whoever said "later", or typed a
 * connection by hand, comes back to its review from here.
 */
export function SavedConnections() {
  // Settings without a routing count as an empty one, and the list then shows nothing.
  const routing = useDesk((state) => state.settings.routing) ?? emptyRouting()
  return Object.values(routing.connections).map((connection) => (
    <SavedRow key={connection.id} routing={routing} connection={connection} />
  ))
}

/** Only while there is something that the model's connection could take over. */
export function ReviewButton({ model }: { model: ModelRecord }) {
  const t = useText()
  const open = use(OpenReview)
  const isShown = useShown()
  const [busy, setBusy] = useState(false)
  const routing = useDesk((state) => state.settings.routing)
  const connection = connectionFor({ routing }, model)
  // Stays below the hooks, which React must meet in the same order at each render. Without a
  // provider for the context, a matching connection or a treatment within its reach, there is no
  // button.
  if (!open || !routing || !connection || withinReach(routing, connection).length === 0) return null

  async function review({ id }: Connection): Promise<void> {
    setBusy(true)
    // The proposal is fetched on the press and not during rendering; the button is enabled again
    // whether it succeeds or fails.
    const found = await proposedTo(id).finally(() => setBusy(false))
    // Nothing opens if no proposal was found or the button has left the screen meanwhile.
    if (found && isShown()) open?.(found)
  }

  return (
    <Button disabled={busy} onClick={() => void review(connection)}>
      {t('connect.activation.title')}
    </Button>
  )
}

function SavedRow({ routing, connection }: { routing: Routing; connection: Connection }) {
  const t = useText()
  const [removing, setRemoving] = useState(false)
  const review = reviewOf(routing, connection)
  const inService = isInService(routing, connection)
  const wanted = withinReach(routing, connection).length > 0
  // In service with nothing more to take over means nothing to decide, hence no row. In service
  // with something in reach reads "partly"; out of service it reads "proposed" or, with nothing in
  // reach, "unused".
  if (inService && !wanted) return null

  // Names the model of this row. Passing null, as the manage screen does, would aim at the
  // connection in service.
  function remove(): void {
    setRemoving(true)
    void removeConnection(review.model).finally(() => setRemoving(false))
  }

  // A connection in service has no remove button here, even when it is only partly used. The
  // second line leaves out a missing model name or endpoint together with its separator.
  return (
    <div className="connect-saved">
      <h3>{accessName(t, connection.label)}</h3>
      <p>
        {typeset(t(`connect.saved.${inService ? 'partly' : wanted ? 'proposed' : 'unused'}`))}
        <span className="second-line">{[review.model.model, connection.endpoint].filter(Boolean).join(' · ')}</span>
      </p>
      {!inService && (
        <Button kind="plain" disabled={removing} onClick={remove}>
          {t('connect.saved.remove', { brand: providerName(review.model.kind) })}
        </Button>
      )}
      <ReviewButton model={review.model} />
    </div>
  )
}
