// What waits in the demonstration site's mailbox, and its online meetings, newest first.

import type { MailboxEmail, OnlineMeeting } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'
import { COMPANIES, PEOPLE } from './demoPeople.ts'
import { SAFETY_POINT } from './demoReports.ts'

/**
 * Keep the newest first: demoPieces() numbers the e-mails by position, so the first of the three
 * becomes EM-03 and the last EM-01. Each commitment shows another disposition: one closes A-118,
 * one moves A-124 from 17 to 24 July, and one opens a new action and so has no actionRef. An
 * actionRef has to name an entry of DEMO_ACTIONS. The owner is whoever must act, which in the
 * third e-mail is the director and not the sender.
 */
export const DEMO_EMAILS: MailboxEmail[] = [
  {
    id: 'em-kpr-1',
    siteId: DEMO_SITE_ID,
    from: PEOPLE.CVC,
    company: COMPANIES.CVC,
    subject: 'RE: Réservations gaines R+3, plans EXE',
    receivedAt: '2026-07-13T17:42:00',
    excerpt:
      'Bonjour Hélène, Les plans de réservation des gaines du R+3, indice C, sont déposés sur la GED depuis vendredi. Sauf remarque de l’architecte sous 48 heures, l’action est soldée pour nous. Bien…',
    commitments: [
      {
        description: 'Plans de réservation des gaines du R+3, indice C, déposés sur la GED',
        owner: PEOPLE.CVC,
        tradeCode: 'CVC',
        actionRef: 'A-118',
        disposition: 'close-action',
      },
    ],
    status: 'to-sort',
  },
  {
    id: 'em-kpr-2',
    siteId: DEMO_SITE_ID,
    from: PEOPLE.MEX,
    company: COMPANIES.MEX,
    subject: 'Cage C — nouvelle date de livraison',
    receivedAt: '2026-07-13T09:15:00',
    excerpt:
      'Après un incident qualité chez notre verrier, nous vous confirmons la livraison des menuiseries extérieures de la cage C le 24 juillet, pose dans la foulée. Nous nous engageons par écrit sur…',
    commitments: [
      {
        description: 'Livraison des menuiseries extérieures de la cage C confirmée le 24 juillet',
        owner: PEOPLE.MEX,
        deadline: '2026-07-24',
        tradeCode: 'MEX',
        actionRef: 'A-124',
        disposition: 'postpone-deadline',
      },
    ],
    status: 'to-sort',
  },
  {
    id: 'em-kpr-3',
    siteId: DEMO_SITE_ID,
    from: PEOPLE.client,
    company: COMPANIES.client,
    subject: 'Arbitrage finitions parties communes',
    receivedAt: '2026-07-12T11:03:00',
    excerpt:
      'Pour l’arbitrage des finitions au comité MOA du 16, j’attends vos deux variantes chiffrées. Envoyez à la MOA avant mercredi soir le comparatif coût et délai des deux finitions de hall. Nous…',
    commitments: [
      {
        description: 'Envoyer à la MOA le comparatif coût et délai des deux finitions de hall',
        owner: PEOPLE.director,
        deadline: '2026-07-15',
        tradeCode: 'OPC',
        disposition: 'new-action',
      },
    ],
    status: 'to-sort',
  },
]

/**
 * Newest first here too, since position gives the references TM-02 and TM-01. The first meeting
 * falls on the day after the dossier's fixed day, so it has no report yet. The second names its
 * report by id: 'cr-kpr-018' must match what issued() in demoReports.ts builds from number 18. Its
 * title, its 31 minutes and its three participants are also those of that report, so change them
 * together.
 */
export const DEMO_MEETINGS: OnlineMeeting[] = [
  {
    id: 'tm-kpr-1',
    siteId: DEMO_SITE_ID,
    title: 'Comité MOA — arbitrage des finitions',
    date: '2026-07-16',
    time: '14h00',
    durationMin: 60,
    participants: [PEOPLE.director, PEOPLE.client, PEOPLE.designer],
    botStatus: 'confirmed',
  },
  {
    id: 'tm-kpr-2',
    siteId: DEMO_SITE_ID,
    title: SAFETY_POINT,
    date: '2026-07-09',
    time: '10h00',
    durationMin: 31,
    participants: [PEOPLE.assistant, PEOPLE.safety, PEOPLE.GO],
    botStatus: 'report-generated',
    reportId: 'cr-kpr-018',
  },
]
