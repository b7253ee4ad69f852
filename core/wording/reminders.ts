// A reminder's letter, from its subject to its signature. Days arrive formatted.

import { aside, timesWord } from './grammar.ts'

/** When a reminded action is or was due. The days of a delay that is not the reader's own are left out. */
type ReminderDeadline = { overdue: true; date: string; days?: number } | { overdue: false; date: string }

/** Beginnings of subjects that earlier versions wrote: "{{site}} — Relance {{ref}}". Sent reminders are known by them. */
export const FORMER_SUBJECTS: string[] = []

export const REMINDER_FR = {
  greeting: (contact: string) => `Bonjour ${contact},`,
  registerLine(
    siteName: string,
    ref: string,
    description: string,
    postponedAt: readonly number[],
    deadline: ReminderDeadline,
  ): string {
    const times = postponedAt.length === 1 ? 'une fois' : `${postponedAt.length} fois`
    const reports = postponedAt.filter(Boolean).map((number) => `CR n°${number}`)
    const postponed = postponedAt.length > 0 ? ` a été reportée ${times}${aside(reports)} et` : ''
    const { overdue, date, days } = { days: 0, ...deadline }
    const late = days
      ? `est échue depuis le ${date} (${days} ${days === 1 ? 'jour' : 'jours'})`
      : `était attendue pour le ${date}`
    const due = overdue ? late : `arrive à échéance le ${date}`
    return `Au registre du chantier ${siteName}, l’action ${ref} « ${description} »${postponed} ${due}.`
  },
  /** The clause alone: the day from which it counts is mostly another one than the register's. */
  contractualDeadline: (penaltyQuote: string) => `Pour mémoire, votre marché prévoit : « ${penaltyQuote} ».`,
  onRecord: (sentence: string) => `Constat au dossier : ${sentence}`,
  closing: (meetingNumber: number, date: string, time: string) =>
    `Merci de nous confirmer par retour l’avancement réel et la date de réalisation, avant la réunion de chantier n°${meetingNumber} du ${date}${time && ` à ${time}`}.`,
  closingWithoutMeeting:
    'Merci de nous confirmer par retour l’avancement réel et la date de réalisation, avant la prochaine réunion de chantier.',
  coordinatorFallback: 'L’OPC',
  coordinatorRole: 'OPC',
  subject: (siteCode: string, refs: string, only: string | null, count: number) =>
    `${siteCode} — Relance ${refs} : ${only ?? `${count} actions au registre`}`,
}

export const REMINDER_EN: typeof REMINDER_FR = {
  greeting: (contact) => `Dear ${contact},`,
  registerLine(siteName, ref, description, postponedAt, deadline) {
    const reports = postponedAt.filter(Boolean).map((number) => `report no. ${number}`)
    const postponed =
      postponedAt.length > 0 ? ` has been postponed ${timesWord(postponedAt.length)}${aside(reports)} and` : ''
    const { overdue, date, days } = { days: 0, ...deadline }
    const late = days ? `has been overdue since ${date} (${days} ${days === 1 ? 'day' : 'days'})` : `was due on ${date}`
    const due = overdue ? late : `falls due on ${date}`
    return `In the register for ${siteName}, action ${ref} “${description}”${postponed} ${due}.`
  },
  contractualDeadline: (penaltyQuote) => `As a reminder, your contract provides: “${penaltyQuote}”.`,
  onRecord: (sentence) => `On record in the project folder: ${sentence}`,
  closing: (meetingNumber, date, time) =>
    `Please confirm by return the actual progress and the completion date, before site meeting no. ${meetingNumber} on ${date}${time && ` at ${time}`}.`,
  closingWithoutMeeting:
    'Please confirm by return the actual progress and the completion date, before the next site meeting.',
  coordinatorFallback: 'The coordinator',
  coordinatorRole: 'Coordinator',
  subject: (siteCode, refs, only, count) => `${siteCode} — Reminder ${refs}: ${only ?? `${count} register actions`}`,
}
