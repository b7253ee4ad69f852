import { localToday } from '../days.ts'
import { drawn } from '../drawn.ts'
import { journal } from '../journal.ts'
import { t } from '../language.ts'
import { type DeskState, getState, set } from '../state.ts'
import { ask, WORKFLOW_COPY } from '../worksheets/asking.ts'
import { composeAhead } from '../worksheets/preparing.ts'
import { isTutorial } from './entry.ts'
import { generation } from './generation.ts'

// What a real site does by itself while the window is open.

const ROUND_INTERVAL_MS = 30 * 60 * 1000
let timer: ReturnType<typeof setInterval> | undefined

export function scheduleRounds(): void {
  if (timer) return
  timer = setInterval(startRound, ROUND_INTERVAL_MS)
  // A window that stayed open overnight shows today as soon as the user comes back to it.
  addEventListener('focus', startRound)
}

/** Also started when a real site has opened and when its folder was read. */
export function startRound(): void {
  refreshToday()
  void morningRound()
}

/** After midnight the site lives on its next day. */
function refreshToday(): void {
  const { ready, frozen, mode, today } = getState()
  const day = localToday()
  if (!ready || frozen || mode !== 'real' || isTutorial(getState()) || day === today) return
  set((state) => {
    state.today = day
  })
}

/** What a real site is asked by itself once a day. */
export const MORNING_ROUND = ['reminders', 'outstanding'] as const

/** The load whose round is under way. */
let underWay: number | undefined

/**
 * Once a day, asks a real site what is due. Answers how many worksheets came of it. Each question reads through all the
 * texts of the site, so it waits until the window has drawn what came before.
 */
export async function morningRound(): Promise<number> {
  const asked = generation
  if (underWay === asked || !isDue(getState())) return 0
  underWay = asked
  try {
    const questions = MORNING_ROUND.filter((workflow) => !isAsked(getState(), workflow))
    for (const workflow of questions) {
      await drawn()
      const question = t(WORKFLOW_COPY[workflow].question)
      await new Promise<void>((resolve) => composeAhead(question, workflow, resolve))
      // What the user turned away from is asked the rest when it is open again.
      if (generation !== asked || !isDue(getState())) return 0
      ask(question, 'scheduled', workflow)
    }
    set((state) => {
      state.lastRound = localToday()
      journal(state, {
        kind: 'agent',
        title: t('store.journal.morningRound', { count: MORNING_ROUND.length }),
        detail: t('store.journal.morningRoundDetail'),
        tools: ['Harness'],
      })
    })
    return questions.length
  } finally {
    if (underWay === asked) underWay = undefined
  }
}

function isDue({ mode, ready, frozen, lastRound, actions }: DeskState): boolean {
  if (mode !== 'real' || !ready || frozen || lastRound === localToday()) return false
  return actions.some((action) => action.status === 'open')
}

function isAsked({ worksheets }: DeskState, workflow: (typeof MORNING_ROUND)[number]): boolean {
  const today = localToday()
  return worksheets.some((sheet) => {
    return sheet.origin === 'scheduled' && sheet.workflow === workflow && sheet.createdAt.startsWith(today)
  })
}
