/*
 * Draws the bar at the top of the window: the brand, the crumbs of the current view, the search
 * button and a chip for the state of the model. The store supplies the site and settings, while
 * the view comes from the parent. Both buttons only call functions of `openScreen.ts`, so the bar
 * keeps no state of its own.
 */
import { Search } from 'lucide-react'
import type { Settings } from '../../../core/settings.ts'
import { Crumbs } from '../../look/Crumbs.tsx'
import { Dot, type DotKind } from '../../look/Dot.tsx'
import { Icon } from '../../look/Icon.tsx'
import { useText } from '../../store/interfaceLanguage.ts'
import { callLabel, modelState } from '../../store/models/modelStatus.ts'
import { useDesk } from '../../store/state.ts'
import { type ViewId, VIEWS_TITLE } from '../screenRequests.ts'
import { openPalette, openSettings } from '../openScreen.ts'
import { Mark } from './Logo.tsx'
import { worksHere } from './allModelsLocal.ts'
import './TitleBar.css'

interface TitleBarProps {
  native: boolean
  view: ViewId
}

export function TitleBar({ native, view }: TitleBarProps) {
  const t = useText()
  const site = useDesk((state) => state.site)
  const demo = useDesk((state) => state.mode === 'demo')
  // Every frozen state disables the search button, "changing" included. In the application the
  // demonstration site disables it as well.
  const frozen = useDesk((state) => state.frozen !== null)
  const settings = useDesk((state) => state.settings)
  const model = useModelChip(settings)
  // The mark, name and edition are repeated in `index.html` and compared by a test: a change to
  // their markup or order has to be made in both places. The tutorial view gets crumbs without the
  // site's code and name.
  return (
    <header className="title-bar">
      <Mark className="title-mark" />
      <span className="title-name">Quillbeam</span>
      <span className="title-edition">Desktop</span>
      <div className="title-crumbs">
        <Crumbs {...(view !== 'tutorial' && { code: site.code, site: site.name })} view={t(VIEWS_TITLE[view])} />
      </div>
      <button
        type="button"
        className="search-chip"
        title={t('shell.titlebar.searchTitle')}
        disabled={(native && demo) || frozen}
        onClick={openPalette}
      >
        <Icon of={Search} />
        {t('shell.titlebar.search')}
        <kbd>⌘K</kbd>
      </button>
      <button
        type="button"
        className="model-chip"
        title={t('shell.titlebar.chipTitle', { title: model.title })}
        onClick={openSettings}
      >
        <Dot kind={model.dot} />
        <span className="cut">{model.text}</span>
      </button>
    </header>
  )
}

/**
 * Turns the model's state into the chip's text, tooltip and dot. The switch has no default: with
 * the declared return type, a state added to `modelState` without a case here fails type checking.
 */
function useModelChip(settings: Settings): { text: string; title: string; dot: DotKind } {
  const t = useText()
  const model = modelState(settings)
  switch (model.state) {
    case 'none':
      return { text: t('shell.titlebar.modelNone'), title: t('shell.titlebar.modelNoneTitle'), dot: 'off' }
    case 'untested':
      return {
        text: t('shell.titlebar.modelUntested', { name: model.name }),
        title: t('shell.titlebar.modelUntestedTitle'),
        dot: 'off',
      }
    case 'reachable':
      // The "local" dot needs every treatment that can run to do so on this device. One local
      // model beside one at a provider therefore shows "reachable".
      return {
        text: model.name,
        title: t('shell.titlebar.modelReachableTitle', { when: callLabel(model.a) }),
        dot: worksHere(settings) ? 'local' : 'reachable',
      }
    case 'failed': {
      // The tooltip tells when the call failed, and adds the reason only if one was recorded.
      const when = callLabel(model.a)
      const { reason } = model
      return {
        text: t('shell.titlebar.modelFailed', { name: model.name }),
        title: reason
          ? t('shell.titlebar.modelFailedReasonTitle', { when, reason })
          : t('shell.titlebar.modelFailedTitle', { when }),
        dot: 'failing',
      }
    }
  }
}
