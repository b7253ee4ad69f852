/*
 * Scripts a simulated browser run: ten steps, each with a pointer target and a duration, and the
 * stage changes they cause. `cuesOf` walks the steps once and lays their changes on a single time
 * line that starts at zero and ends at 19 300 ms. `useCues` plays such a list by merging each
 * change into the stage, so a change names just the fields it touches and the rest keep their
 * values.
 */
import { DEMO_SITE } from '../../../core/demo/demoSites.ts'
import type { Cue } from './cues.ts'

export const DMS_BRAND = 'GED Penhoat'
const DMS_ADDRESS = 'ged.penhoat.example'
export const FILED_REPORT = 'KPR-018_CR_point_SPS.pdf'

export interface PilotStep {
  /**
   * `effectsOf` switches on these, so a new step needs a case there as well as a line in the
   * script.
   */
  id: 'url' | 'projet' | 'dossier' | 'upload' | 'indice' | 'date' | 'save' | 'schedule' | 'task' | 'notify'
  label: string
  /** The `data-target` of what the pointer goes to. */
  target: string
  action: 'type' | 'click' | 'upload' | 'drag'
  text?: string
  /** In milliseconds after its effect began. */
  duration: number
}

/**
 * The durations add up to 11 500 ms. With 300 ms before the first step and 750 ms of travel for
 * each of the ten, the run takes 19 300 ms.
 */
const steps: PilotStep[] = [
  step('url', `Ouvrir la ${DMS_BRAND}`, 'url', 'type', 1400, `${DMS_ADDRESS}/projets/KPR`),
  step('projet', `Projet ${DEMO_SITE.code} — ${DEMO_SITE.name}`, 'projet-kpr', 'click', 900),
  step('dossier', 'Documents › Comptes-rendus OPC', 'dossier-cr', 'click', 900),
  step('upload', `Téléverser ${FILED_REPORT}`, 'btn-upload', 'upload', 2200),
  step('indice', 'Renseigner l’indice', 'champ-indice', 'type', 700, 'A'),
  step('date', 'Renseigner la date de diffusion', 'champ-date', 'type', 1100, '09/07/2026'),
  step('save', 'Enregistrer le dépôt', 'btn-save', 'click', 900),
  step('schedule', 'Ouvrir le planning partagé', 'onglet-planning', 'click', 900),
  step('task', 'Décaler « Menuiseries cage C » au 24/07', 'tache-mex', 'drag', 1600),
  step('notify', 'Enregistrer et notifier la MOE', 'btn-notify', 'click', 900),
]

export const PILOT_DMS = {
  title: `Dépôt du CR n°18 sur la ${DMS_BRAND} et mise à jour du planning partagé`,
  request:
    'Dépose le CR n°18 sur la GED du maître d’ouvrage et décale la tâche menuiseries cage C au 24/07 dans le planning partagé.',
  tools: [`${DMS_BRAND} (${DMS_ADDRESS})`, 'Planning partagé TCE'],
  steps,
}

/** How far the run is, and what it has made of the simulated browser. */
export interface PilotStage {
  /** The index of the current step: -1 before the first, their number after the last. */
  step: number
  /** The step whose click shows. */
  clicked: number | null
  address: string
  revision: string
  date: string
  /** The upload, in percent. */
  progress: number
  tab: 'documents' | 'schedule'
  selection: 'projects' | 'documents'
  moved: boolean
  notified: boolean
}

export const PILOT_START: PilotStage = {
  step: -1,
  clicked: null,
  address: '',
  revision: '',
  date: '',
  progress: 0,
  tab: 'documents',
  selection: 'projects',
  moved: false,
  notified: false,
}

const FIRST_STEP_MS = 300
/** How long the pointer has to reach its target. */
const TRAVEL_MS = 750

/**
 * Computed while the module loads, so the two time constants must stand above this line; the
 * functions it calls may come later.
 */
export const PILOT_CUES = cuesOf(steps)

/**
 * For the first step: it becomes current at 300 ms, its effects begin at 1050, and the next step
 * starts at 2450.
 */
function cuesOf(script: PilotStep[]): Cue<PilotStage>[] {
  const cues: Cue<PilotStage>[] = []
  let at = FIRST_STEP_MS
  for (const [i, played] of script.entries()) {
    cues.push({ at, change: { step: i } })
    at += TRAVEL_MS
    // Typing steps set no click. Nothing clears `clicked` either, so during them it still holds
    // the index of an earlier step.
    if (played.action !== 'type') cues.push({ at, change: { clicked: i } })
    // Effect times are relative to the pointer's arrival. They have to fit within the step's
    // duration, or they would run on into the next step.
    for (const effect of effectsOf(played)) cues.push({ ...effect, at: at + effect.at })
    at += played.duration
  }
  // One past the last index marks the end, as `PilotStage.step` promises.
  return [...cues, { at, change: { step: script.length } }]
}

function effectsOf({ id, text = '' }: PilotStep): Cue<PilotStage>[] {
  // Each cue carries the whole text so far rather than one character, so merging it replaces the
  // field. The ten characters of the date appear from 200 to 200 + 9 * 60 = 740 ms.
  const typed = (field: 'address' | 'date', from: number, pace: number) =>
    Array.from(text, (_, i) => ({ at: from + i * pace, change: { [field]: text.slice(0, i + 1) } }))
  switch (id) {
    case 'url':
      return typed('address', 0, 28)
    case 'projet':
      return [{ at: 250, change: { selection: 'documents' } }]
    case 'upload':
      // Seventeen increments of 6 make 102, hence the cap: the last cue, at 300 + 16 * 90 = 1740
      // ms, shows 100.
      return Array.from({ length: 17 }, (_, i) => ({
        at: 300 + i * 90,
        change: { progress: Math.min(100, 6 * (i + 1)) },
      }))
    case 'indice':
      return [{ at: 250, change: { revision: text } }]
    case 'date':
      return typed('date', 200, 60)
    case 'schedule':
      return [{ at: 250, change: { tab: 'schedule' } }]
    case 'task':
      return [{ at: 400, change: { moved: true } }]
    case 'notify':
      return [{ at: 300, change: { notified: true } }]
    // These two steps show their click and change nothing else on the stage.
    case 'dossier':
    case 'save':
      return []
  }
}

function step(
  id: PilotStep['id'],
  label: string,
  target: string,
  action: PilotStep['action'],
  duration: number,
  text?: string,
): PilotStep {
  return { id, label, target, action, duration, text }
}
