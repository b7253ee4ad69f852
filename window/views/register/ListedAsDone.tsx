import type { KnownList } from '../../../core/siteState.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { closeAsListed, ignoreClosing } from '../../store/register/chooseLists.ts'
import { useClosings } from '../../store/register/usePendingCommitments.ts'
import { useDesk } from '../../store/state.ts'
import { isReadOnly } from './refuseChange.ts'

/** So many are read at a glance. */
const MOST_SHOWN = 3

/**
 * What the lists of a workbook have as done, or no longer have, waits for one click, or for a no to each. What is closed can't
 * be opened again, so their own words are there.
 */
export function ListedAsDone({ lists, as }: { lists: KnownList[]; as: 'done' | 'gone' }) {
  const t = useText()
  const files = lists.flatMap((list) => list.files)
  const { refs, names, said } = useClosings(files, as)
  const actions = useDesk((state) => state.actions)
  if (refs.length === 0) return null
  // What a firm has ticked off in its copy is its own word.
  const how = as === 'done' && lists[0]!.copyOf ? 'ticked' : as
  const answer = (give: (id: string) => void) => () => {
    if (!isReadOnly()) for (const { id } of lists) give(id)
  }
  return (
    <div className="folder-list closings" ref={handOnFocus}>
      <details open={refs.length <= MOST_SHOWN}>
        <summary>
          {typeset(t(`register.lists.${how}`, { count: refs.length, refs: refs.join(', '), name: names.join(', ') }))}
        </summary>
        <ul>
          {actions.map(
            ({ ref, description, owner }) =>
              refs.includes(ref) && (
                <li key={ref} ref={handOnFocus}>
                  <div>
                    {`${ref} · ${description}`}
                    <span>{[owner, as === 'done' && said[refs.indexOf(ref)]].filter(Boolean).join(' · ')}</span>
                  </div>
                  <Button small kind="plain" about={ref} onClick={answer((id) => ignoreClosing(id, as, ref))}>
                    {t('dossier.proposal.ignore')}
                  </Button>
                </li>
              ),
          )}
        </ul>
      </details>
      <Button small about={refs.join(', ')} onClick={answer((id) => closeAsListed(id, as))}>
        {t('register.lists.agree')}
      </Button>
    </div>
  )
}
