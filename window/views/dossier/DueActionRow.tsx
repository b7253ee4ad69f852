/*
 * Draws one register action as a button that asks the dossier about it. The row is memoised, so it
 * is drawn again only when its action, its onAsk or the language changes; callers should pass an
 * onAsk that keeps its identity.
 */
import { memo } from 'react'
import type { ActionView } from '../../../core/siteRecords.ts'
import { classes } from '../../look/classes.ts'
import { Dot } from '../../look/Dot.tsx'
import { Ref, Tag } from '../../look/Tag.tsx'
import { typeset } from '../../look/typeset.tsx'
import { formatDeadlineShort } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import './DueActionRow.css'

interface DueActionRowProps {
  action: ActionView
  /**
   * Receives the bare ref as the question, for example A-098.
   */
  onAsk: (question: string) => void
}

/** An action beside the page. A click asks the dossier about it. */
export const ActionRow = memo(function ActionRow({ action, onAsk }: DueActionRowProps) {
  const t = useText()
  const { ref, description, tradeCode, owner, deadline, urgency } = action
  // Lateness marks both the row and its deadline. Every urgency is also written out as unseen text
  // after the dot, since a coloured dot says nothing to a screen reader.
  const late = urgency === 'late'
  return (
    <button
      type="button"
      className={classes('action-row', late && 'is-late')}
      title={t('dossier.worksheet.askAbout', { ref })}
      onClick={() => onAsk(ref)}
    >
      <span className="action-row-line">
        <Ref>{ref}</Ref>
        <span className={classes('action-row-deadline', late && 'late')}>{formatDeadlineShort(deadline)}</span>
      </span>
      <span className="action-row-text">{typeset(description)}</span>
      <span className="action-row-line">
        <Tag>{tradeCode}</Tag>
        <span className="action-row-owner cut">{owner}</span>
        <Dot kind={urgency} />
        <span className="unseen">{t(`labels.urgency.${urgency}`)}</span>
      </span>
    </button>
  )
})
