/*
 * Offers three numbered ways to fill a register that has no actions yet: by hand, from a workbook,
 * or through a model. The first hands over to the caller by `onEnter`; the third takes its wording
 * and its button from the settings in the store.
 */
import { Button } from '../../look/Button.tsx'
import { Empty } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { openConnect } from '../../shell/openScreen.ts'
import { formatDate } from '../../store/interfaceDates.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { modelPossible, treatmentPossible } from '../../store/models/modelStatus.ts'
import { searchedSince } from '../../store/pieces/askModels.ts'
import { useDesk } from '../../store/state.ts'
import './EmptyRegister.css'

/** The three ways in which a register begins. */
export function EmptyRegister({ onEnter }: { onEnter: () => void }) {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  // Counted from the day in the store, not from the clock: with 2026-12-27 as today the text names
  // 30 June 2026.
  const since = formatDate(searchedSince(useDesk((state) => state.today)))
  // Only this treatment counts. A model that is active for another one leaves this false, and the
  // button then leads to managing the connection.
  const isAtWork = treatmentPossible(settings, 'commitment_extraction')
  // The order gives the printed numbers 01 to 03, and the titles are the keys, so they must
  // differ.
  const ways = [
    {
      title: t('register.emptyDoors.enterTitle'),
      detail: t('register.emptyDoors.enterDetail'),
      button: <Button onClick={onEnter}>{t('register.emptyDoors.enter')}</Button>,
    },
    { title: t('register.emptyDoors.workbookTitle'), detail: t('register.emptyDoors.workbookDetail') },
    {
      title: t('register.emptyDoors.modelTitle'),
      detail: t(`register.emptyDoors.${isAtWork ? 'modelAtWorkDetail' : 'modelDetail'}`, { since }),
      button: !isAtWork && (
        <Button onClick={() => openConnect('register')}>
          {t(modelPossible(settings) ? 'settings.model.manage' : 'register.emptyDoors.model')}
        </Button>
      ),
    },
  ]
  return (
    <div className="first-actions">
      <Empty sentence={t('register.empty')} />
      <ol className="ruled">
        {ways.map(({ title, detail, button }, index) => (
          <li key={title} className="first-action">
            <span className="first-action-number" aria-hidden>{`0${index + 1}`}</span>
            <div>
              <h2 className="first-action-title">{typeset(title)}</h2>
              <p className="second-line">{typeset(detail)}</p>
            </div>
            {button}
          </li>
        ))}
      </ol>
    </div>
  )
}
