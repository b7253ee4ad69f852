import { useState } from 'react'
import { type Connection, emptyRouting, type Routing } from '../../core/routing.ts'
import { Button } from '../look/Button.tsx'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/language.ts'
import { useDemo } from '../store/state.ts'
import { removeConnection } from './connection.ts'
import { isInService, type Review, reviewOf } from './review.ts'
import './Saved.css'

/**
 * The connections that wait for the user's word. A provider shows a key only once: whoever said "later", or typed a
 * connection by hand, comes back to its review from here.
 */
export function SavedConnections({ onReview }: { onReview: (review: Review) => void }) {
  const routing = useDemo((state) => state.settings.routing) ?? emptyRouting()
  return Object.values(routing.connections).map((connection) => (
    <SavedRow key={connection.id} {...{ routing, connection, onReview }} />
  ))
}

interface SavedRowProps {
  routing: Routing
  connection: Connection
  onReview: (review: Review) => void
}

function SavedRow({ routing, connection, onReview }: SavedRowProps) {
  const t = useText()
  const [removing, setRemoving] = useState(false)
  const review = reviewOf(routing, connection)
  const inService = isInService(routing, connection)
  const proposed = review.proposed.length > 0
  if (inService && !proposed) return null

  function remove(): void {
    setRemoving(true)
    void removeConnection(review.model).finally(() => setRemoving(false))
  }

  return (
    <div className="connect-saved">
      <h3>{connection.label}</h3>
      <p>
        {typeset(t(`connect.saved.${inService ? 'partly' : proposed ? 'proposed' : 'unused'}`))}
        <span className="second-line">{[review.model.model, connection.endpoint].filter(Boolean).join(' · ')}</span>
      </p>
      {/* The second half of a double click would meet the next row, which has moved up. */}
      {!inService && (
        <Button kind="plain" disabled={removing} onClick={(event) => event.detail < 2 && remove()}>
          {t('connect.manage.remove')}
        </Button>
      )}
      {proposed && <Button onClick={() => onReview(review)}>{t('connect.activation.title')}</Button>}
    </div>
  )
}
