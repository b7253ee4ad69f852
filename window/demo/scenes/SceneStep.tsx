/*
 * Draws one line in a scene's list of steps, and the bar that may sit inside it. A scene turns its
 * current index into a state through `stateAt` and passes it on, and that state decides the mark,
 * the `data-state` attribute and what assistive technology is told. Optional texts that are absent
 * or empty draw nothing.
 */
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { Dot, type DotKind } from '../../look/Dot.tsx'
import { Icon } from '../../look/Icon.tsx'
import { typeset } from '../../look/typeset.tsx'
import './SceneStep.css'

export type StepState = 'done' | 'running' | 'waiting' | 'to-come'

/**
 * `done` has no entry because it draws a check instead of a dot. `satisfies` checks the dot kinds
 * yet keeps the exact keys, so a new state without an entry fails to type-check at `DOTS[state]`.
 */
const DOTS = { running: 'working', waiting: 'due-this-week', 'to-come': 'off' } satisfies Record<string, DotKind>

interface StepProps {
  state: StepState
  label: string
  /** The name of the tool at work. */
  tool?: string
  detail?: string
  time?: string
  children?: ReactNode
}

/** A line of a scene's list of steps. */
export function SceneStep({ state, label, tool, detail, time, children }: StepProps) {
  // A step that waits for the user is as current as one that runs.
  const current = state === 'running' || state === 'waiting'
  return (
    <li className="scene-step" data-state={state} aria-current={current ? 'step' : undefined}>
      <span className="scene-step-mark">{state === 'done' ? <Icon of={Check} /> : <Dot kind={DOTS[state]} />}</span>
      <span className="scene-step-label">{typeset(label)}</span>
      {tool && <span className="scene-step-tool file-name">{tool}</span>}
      {detail && <span className="scene-step-detail">{typeset(detail)}</span>}
      {time && <span className="scene-step-time">{time}</span>}
      {children}
    </li>
  )
}

export function Progress({ percent, label }: { percent: number; label: string }) {
  return (
    <span className="scene-progress" role="progressbar" aria-label={label} aria-valuenow={percent}>
      <span style={{ width: `${percent}%` }} />
    </span>
  )
}

/** A step before the current one is done, one after it is to come. */
export function stateAt(i: number, current: number): StepState {
  // `waiting` never comes from here: a scene that pauses for the user has to set it itself.
  if (i === current) return 'running'
  return i < current ? 'done' : 'to-come'
}
