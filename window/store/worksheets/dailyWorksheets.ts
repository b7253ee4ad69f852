import { addDaysIso } from '../../../core/dates.ts'
import type { IsoDay } from '../../../core/siteRecords.ts'
import { bridge } from '../bridge.ts'
import { localToday } from '../interfaceDates.ts'
import { afterNextFrame } from '../afterNextFrame.ts'
import { journal } from '../writeJournal.ts'
import { t } from '../interfaceLanguage.ts'
// oxlint-disable-next-line no-restricted-imports -- Upwards: the morning's questions wait for the night's mail.
import { isMailComing } from '../mail/followSiteMail.ts'
import { modelQueue } from '../models/modelQueue.ts'
import { SIGNS } from '../userPresence.ts'
import { arePromisesDue } from '../pieces/askModels.ts'
import { type DeskState, getState, set } from '../state.ts'
import { ask, WORKFLOW_COPY, writeAnew } from './askQuestion.ts'
import { composeAhead } from './prepareAnswer.ts'
import { entryOf, isTutorial } from '../site/catalogEntry.ts'
import { isFolderBeingRead } from '../site/folderProgress.ts'
import { loadNumber } from '../site/loadNumber.ts'

// What a real site does by itself while the window is open.

const ROUND_INTERVAL_MS = 30 * 60 * 1000
let timer: ReturnType<typeof setInterval> | undefined

/** The day on which the user came to the window, and when they last did something in it. */
let cameOn: IsoDay | undefined
let lastSeen = 0

export function scheduleRounds(): void {
  if (timer) return
  lastSeen = Date.now()
  timer = setInterval(goOnWithRound, ROUND_INTERVAL_MS)
  for (const sign of SIGNS) addEventListener(sign, noticeUser, { passive: true })
}

function noticeUser(): void {
  const wasAway = Date.now() - lastSeen > ROUND_INTERVAL_MS
  lastSeen = Date.now()
  if (wasAway) startRound()
}

/** The user has opened a site, or is back at a window that was left open. */
export function startRound(): void {
  cameOn = localToday()
  goOnWithRound()
}

/** What was not due when the user came may be by now. Overnight the window waits for them: more mail may come. */
export function goOnWithRound(): void {
  refreshToday()
  if (cameOn === localToday()) void morningRound()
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
const MORNING_ROUND = ['reminders', 'outstanding'] as const

/** The load whose round is under way. */
let underWay: number | undefined

/**
 * Once a day, asks a real site what is due. Answers how many worksheets came of it. Each question reads through all the
 * texts of the site, so it waits until the window has drawn what came before.
 */
export async function morningRound(): Promise<number> {
  const asked = loadNumber
  if (underWay === asked || !isDue(getState())) return 0
  underWay = asked
  try {
    await overnightRead()
    if (loadNumber !== asked || !isDue(getState())) return 0
    const questions = MORNING_ROUND.filter((workflow) => !isAsked(getState(), workflow))
    for (const workflow of questions) {
      await afterNextFrame()
      const question = t(WORKFLOW_COPY[workflow].question)
      await new Promise<void>((resolve) => composeAhead(question, workflow, resolve))
      // What the user turned away from is asked the rest when it is open again.
      if (loadNumber !== asked || !isDue(getState())) return 0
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

/** What a list has brought has left the register: the sheets that the site has written by itself today don't ask for it. */
export async function writeMorningAnew(): Promise<void> {
  const asked = loadNumber
  const today = localToday()
  const sheets = getState().worksheets.filter(({ origin, createdAt }) => {
    return origin === 'scheduled' && createdAt.startsWith(today)
  })
  for (const sheet of sheets) {
    await new Promise<void>((resolve) => composeAhead(sheet.question, sheet.workflow, resolve, sheet.ref))
    if (loadNumber !== asked) return
    writeAnew(sheet)
  }
}

/** So long do the morning's sheets wait for what came overnight. */
const PATIENCE_MS = 2 * 60_000

/** Ends when the mail and the files of the night are in the dossier, and have been asked for promises. */
async function overnightRead(): Promise<void> {
  const asked = loadNumber
  const end = Date.now() + PATIENCE_MS
  const { lastRound } = getState()
  // A mail bears the day on which it was sent, and may have been on its way for a while. To a new site all mails are new.
  const since = lastRound ? addDaysIso(lastRound, -1) : ''
  const mailbox =
    entryOf(getState())?.mail &&
    (await bridge()
      .microsoftAccount()
      .catch(() => null))
  const isMoreToCome = () =>
    (mailbox && isMailComing()) || isFolderBeingRead() || arePromisesDue() || modelQueue.holds(since)
  while (loadNumber === asked && Date.now() < end && isMoreToCome()) {
    await new Promise((resolve) => setTimeout(resolve, 500))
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
