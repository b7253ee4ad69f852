/*
 * Shows which model is in service and how its last call ended, with a button to the connection
 * page. modelState reduces the settings to one status, from which the section takes its name, hint
 * and button, and stateLine its tagline.
 */
import { guideFor } from '../../core/guides/guides.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { Outside } from '../look/Outside.tsx'
import { openConnect } from '../shell/openScreen.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { callLabel, modelState, type ModelStatus } from '../store/models/modelStatus.ts'
import { lastCallLine } from '../store/models/describeConnection.ts'
import { useDesk } from '../store/state.ts'
import { Section, Setting } from './Section.tsx'

/** The model in service, and the door to the connection page. */
export function ModelSection() {
  const t = useText()
  const settings = useDesk((state) => state.settings)
  const status = modelState(settings)
  const none = status.state === 'none'
  // No guide is looked up while there is no model. The link for following the costs appears only
  // if the guide has a billing address.
  const guide = none ? undefined : guideFor(settings.model?.kind ?? '')
  return (
    <Section id="settings-model" title={t('settings.model.title')} tagline={stateLine(t, status)}>
      <Setting
        line={none ? t('settings.model.stateNoneLine') : status.name}
        hint={none ? t('settings.model.hint') : lastCallLine(t, status)}
      >
        <Button kind={none ? 'main' : 'ordinary'} onClick={() => openConnect('settings')}>
          {t(none ? 'settings.model.connect' : 'settings.model.manage')}
        </Button>
        {guide?.billingUrl && (
          <Outside href={guide.billingUrl}>{t('settings.model.follow', { brand: guide.brand })}</Outside>
        )}
      </Setting>
    </Section>
  )
}

/**
 * The order of the cases counts: status.a is read only after 'none' and 'untested' have returned,
 * and the type is narrowed accordingly. What remains after 'reachable' is a failed call, told with
 * its reason if one is known.
 */
function stateLine(t: Translate, status: ModelStatus): string {
  if (status.state === 'none') return t('settings.model.stateNone')
  if (status.state === 'untested') return t('settings.model.stateUntested', { name: status.name })
  const call = { name: status.name, when: callLabel(status.a) }
  if (status.state === 'reachable') return t('settings.model.stateReachable', call)
  if (status.reason) return t('settings.model.stateFailedReason', { ...call, reason: status.reason })
  return t('settings.model.stateFailed', call)
}
