/*
 * Lists three steps, a model, a site and the firm's identity, each ticked off from the desk's
 * state, and renders nothing once they are done or put off, or while a tutorial site is open. The
 * component reads the store through selectors, then hands each step its done flag, its detail and
 * a button as children. A step's button only opens a screen or starts a site; the tick follows
 * when the store changes.
 */
import { Check, CircleDashed } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { Translate } from '../../../locales/text.ts'
import { Button } from '../../look/Button.tsx'
import { classes } from '../../look/classes.ts'
import { Icon } from '../../look/Icon.tsx'
import { SectionHead } from '../../look/Page.tsx'
import { typeset } from '../../look/typeset.tsx'
import { openConnect, openLiteracy, show } from '../../shell/openScreen.ts'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { modelState } from '../../store/models/modelStatus.ts'
import { newSite } from '../../store/opening/openArchiveOrDeleteSite.ts'
import { isTutorial } from '../../store/site/catalogEntry.ts'
import {
  firstSteps,
  firstStepsHidden,
  hideFirstSteps,
  type ModelStep,
  modelStep,
} from '../../store/settings/firstStepsState.ts'
import { type DeskState, useDesk } from '../../store/state.ts'
import './FirstSteps.css'

/** What a newcomer still has to do, on top of the dossier's home until it is done or put off. */
export function FirstSteps() {
  const t = useText()
  // Passed as a function, so the stored choice is read once, at mount; later changes reach this
  // instance only through setHidden.
  const [hidden, setHidden] = useState(firstStepsHidden)
  const model = useDesk(modelStep)
  const modelName = useDesk(nameOfModel)
  // Archived sites count, as only demo and tutorial entries are left out: one live and one
  // archived site give 2, a lone tutorial site gives 0.
  const sites = useDesk((state) => state.catalog.filter(({ demo, tutorial }) => !demo && !tutorial).length)
  const identity = useDesk((state) => firstSteps(state).identity)
  const signature = useDesk(({ settings }) => `${settings.firmName} · ${settings.coordinatorName}`)
  const tutorial = useDesk(isTutorial)
  const { native } = bridge()
  // Any model state but 'none' counts, so going without one by choice completes that step too. The
  // hooks all stand above this return, because React needs them called in the same order on each
  // render.
  if (tutorial || hidden || (model !== 'none' && sites > 0 && identity)) return null

  // Both calls are needed: the first keeps the choice for later mounts, the second takes this
  // instance off the screen now.
  function putOff(): void {
    hideFirstSteps()
    setHidden(true)
  }

  return (
    <section className="first-steps" aria-label={t('firstSteps.title')}>
      <SectionHead title={t('firstSteps.title')} ink>
        <Button kind="plain" small onClick={putOff}>
          {t('common.later')}
        </Button>
      </SectionHead>
      <ul className="ruled">
        <Step
          done={model !== 'none'}
          title={t('firstSteps.model.title')}
          detail={modelDetail(t, model, modelName)}
          note={t('firstSteps.model.required')}
        >
          {model !== 'verified' && (
            <Button small kind={model === 'none' ? 'ordinary' : 'plain'} onClick={() => openConnect('first_steps')}>
              {t('firstSteps.model.action')}
            </Button>
          )}
        </Step>
        <Step
          done={sites > 0}
          title={t('firstSteps.dossier.title')}
          detail={sites > 0 ? t('firstSteps.dossier.done', { count: sites }) : t('firstSteps.dossier.detail')}
        >
          {sites === 0 && (
            <Button small kind="main" title="⌘O" disabled={!native} onClick={() => void newSite()}>
              {t('firstSteps.dossier.action')}
            </Button>
          )}
        </Step>
        <Step
          done={identity}
          title={t('firstSteps.identity.title')}
          detail={identity ? signature : t('firstSteps.identity.detail')}
        >
          {!identity && (
            <Button small onClick={() => show('settings', { section: 'settings-firm' })}>
              {t('firstSteps.identity.action')}
            </Button>
          )}
        </Step>
      </ul>
      <p className="first-steps-literacy">
        {typeset(t('literacy.door.lead'))}{' '}
        <Button kind="link" onClick={openLiteracy}>
          {t('literacy.door.action')}
        </Button>
      </p>
    </section>
  )
}

interface StepProps {
  done: boolean
  title: string
  detail: string
  /** Said as long as the step is not done. */
  note?: string
  /**
   * The step's button, or false once the caller has no action left to offer, which React renders
   * as nothing.
   */
  children: ReactNode
}

function Step({ done, title, detail, note, children }: StepProps) {
  return (
    <li className={classes('first-step', done && 'done')}>
      <Icon of={done ? Check : CircleDashed} />
      <div>
        <h3 className="first-step-title">{typeset(title)}</h3>
        <p className="second-line">{typeset(detail)}</p>
        {note && !done && <p className="first-step-note">{typeset(note)}</p>}
      </div>
      {children}
    </li>
  )
}

/**
 * With no default branch, a state added to ModelStep fails strict type checking here until it is
 * given its text.
 */
function modelDetail(t: Translate, step: ModelStep, name: string): string {
  switch (step) {
    case 'verified':
      return t('firstSteps.model.stateVerified', { name })
    case 'to_verify':
      return t('firstSteps.model.stateToVerify', { name })
    case 'configured':
      return t('firstSteps.model.stateConfigured', { name })
    case 'without':
      return t('firstSteps.model.stateWithout')
    case 'none':
      return t('firstSteps.model.detail')
  }
}

/**
 * Gives an empty string when there is no model; modelDetail leaves the name out of its text for
 * 'none' and 'without'.
 */
function nameOfModel({ settings }: DeskState): string {
  const model = modelState(settings)
  return model.state === 'none' ? '' : model.name
}
