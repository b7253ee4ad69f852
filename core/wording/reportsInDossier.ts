// How a report is called, and how it reads as a piece of the dossier. Its paper is worded in locales/report/. Days arrive
// formatted.

import type { ReportAttendee, ReportType } from '../siteRecords.ts'
import { aside } from './grammar.ts'

const REPORT_TYPE_LABEL: Record<ReportType, string> = {
  'site-meeting': 'Réunion de chantier',
  visit: 'Visite de site',
  arbitration: 'Réunion d’arbitrage',
  'teams-meeting': 'Réunion Teams',
}

export const PIECES_FR = {
  reportType: (type: ReportType) => REPORT_TYPE_LABEL[type],
  defectLine: (cleared: boolean, description: string, location: string, tradeCode: string) =>
    `Réserve ${cleared ? 'levée' : 'ouverte'} — ${description}${aside([location, `lot ${tradeCode}`])}.`,
  attendanceHead: (name: string, status: ReportAttendee['status']) =>
    `${name} ${status === 'absent' ? 'absent' : 'excusé'}`,
  attendanceLine: (name: string, status: ReportAttendee['status'], company: string): string =>
    `${PIECES_FR.attendanceHead(name, status)}${aside([company])}.`,
  nextMeeting: (date: string, time: string, place: string) =>
    `Prochaine réunion le ${date}${time && ` à ${time}`}${place && `, ${place}`}.`,
  draftMeta: 'brouillon — à relire',
  issuedMeta: (type: ReportType, recipients: number) =>
    `${REPORT_TYPE_LABEL[type].toLowerCase()} · ${recipients} dest.`,
  unsentMeta: (type: ReportType, unsent: 'surely' | 'perhaps') =>
    `${REPORT_TYPE_LABEL[type].toLowerCase()} · ${unsent === 'surely' ? 'non envoyé' : 'peut-être envoyé'}`,
  emailToSort: ' · à trier',
  teamsStatus: {
    reportGenerated: 'Quillbeam a participé et rédigé le compte-rendu.',
    confirmed: 'Quillbeam est invité et participera.',
    invited: 'Invitation envoyée à Quillbeam.',
  },
  teamsText: (date: string, time: string, durationMin: number, participants: string, status: string) =>
    `Le ${date} à ${time}, ${durationMin} min, avec ${participants}. ${status}`,
}

const REPORT_TYPE_LABEL_EN: Record<ReportType, string> = {
  'site-meeting': 'Site meeting',
  visit: 'Site visit',
  arbitration: 'Arbitration meeting',
  'teams-meeting': 'Teams meeting',
}

export const PIECES_EN: typeof PIECES_FR = {
  reportType: (type) => REPORT_TYPE_LABEL_EN[type],
  defectLine: (cleared, description, location, tradeCode) =>
    `Defect ${cleared ? 'cleared' : 'open'} — ${description}${aside([location, `trade ${tradeCode}`])}.`,
  attendanceHead: (name, status) => `${name} ${status === 'absent' ? 'absent' : 'sent apologies'}`,
  attendanceLine: (name, status, company) => `${PIECES_EN.attendanceHead(name, status)}${aside([company])}.`,
  nextMeeting: (date, time, place) => `Next meeting on ${date}${time && ` at ${time}`}${place && `, ${place}`}.`,
  draftMeta: 'draft — to review',
  issuedMeta: (type, recipients) =>
    `${REPORT_TYPE_LABEL_EN[type].toLowerCase()} · ${recipients} ${recipients === 1 ? 'recipient' : 'recipients'}`,
  unsentMeta: (type, unsent) =>
    `${REPORT_TYPE_LABEL_EN[type].toLowerCase()} · ${unsent === 'surely' ? 'not sent' : 'perhaps sent'}`,
  emailToSort: ' · to sort',
  teamsStatus: {
    reportGenerated: 'Quillbeam attended and wrote the report.',
    confirmed: 'Quillbeam is invited and will attend.',
    invited: 'Invitation sent to Quillbeam.',
  },
  teamsText: (date, time, durationMin, participants, status) =>
    `On ${date} at ${time}, ${durationMin} min, with ${participants}. ${status}`,
}

/** What a meeting's report says where nobody has said otherwise. */
export const REPORT_FR = {
  defaultMeetingTime: '9h00',
  defaultMeetingPlace: 'Bungalow OPC',
  meetingTitle: (number: number) => `Réunion de chantier n°${number}`,
}

export const REPORT_EN: typeof REPORT_FR = {
  defaultMeetingTime: '9:00',
  defaultMeetingPlace: 'Site office',
  meetingTitle: (number) => `Site meeting no. ${number}`,
}
