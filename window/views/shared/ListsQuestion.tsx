import { Button } from '../../look/Button.tsx'
import { openLists } from '../../shell/openScreen.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { isListQuestionOpen } from '../../store/register/describeLists.ts'
import { useDesk } from '../../store/state.ts'
import './ListsQuestion.css'

/** Leads to what is asked about the folder's lists, where its answer changes what one sees. */
export function ListsQuestion() {
  const t = useText()
  const isOpen = useDesk(isListQuestionOpen)
  return (
    isOpen && (
      <p className="lists-question">
        <Button kind="link" onClick={openLists}>
          {t('register.lists.waiting')}
        </Button>
      </p>
    )
  )
}
