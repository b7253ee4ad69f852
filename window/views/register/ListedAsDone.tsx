import type { KnownList } from '../../../core/siteState.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { typeset } from '../../look/typeset.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { closeAsListed } from '../../store/register/chooseLists.ts'
import { useClosings } from '../../store/register/usePendingCommitments.ts'
import { useDesk } from '../../store/state.ts'
import { isReadOnly } from './refuseChange.ts'

/**
 * What the lists of a workbook have as done, or no longer have, waits for one click. It can't be taken back, so their own words
 * are there.
 */
export function ListedAsDone({ lists, as }: { lists: KnownList[]; as: 'done' | 'gone' }) {
  const t = useText()
  const files = lists.flatMap((list) => list.files)
  const { refs, names, said } = useClosings(files, as)
  const actions = useDesk((state) => state.actions)
  if (refs.length === 0) return null
  function agree(): void {
    if (!isReadOnly()) for (const { id } of lists) closeAsListed(id, as)
  }
  return (
    <div className="folder-list" ref={handOnFocus}>
      <details>
        <summary>
          {typeset(t(`register.lists.${as}`, { count: refs.length, refs: refs.join(', '), name: names.join(', ') }))}
        </summary>
        <ul>
          {actions.map(
            ({ ref, description, owner }) =>
              refs.includes(ref) && (
                <li key={ref}>
                  {`${ref} · ${description}`}
                  <span>{[owner, as === 'done' && said[refs.indexOf(ref)]].filter(Boolean).join(' · ')}</span>
                </li>
              ),
          )}
        </ul>
      </details>
      <div>
        <Button small about={refs.join(', ')} onClick={agree}>
          {t('register.lists.agree')}
        </Button>
      </div>
    </div>
  )
}
