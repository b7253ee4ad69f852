// The three meetings of the films' site: what is said in them, and what the stand-in for a model makes of it.

import type { Language } from '../../locales/text.ts'
import { CONTRACTORS, COORDINATOR, day } from './filmSite.ts'

/**
 * Keys are the trades' codes, which the action items below use as `trade`.
 */
const { GO, MEX, ELEC } = CONTRACTORS

export interface Meeting {
  day: string
  transcript: string
  extraction: object
}

/** Oldest first. The last is the one that the film records; its new action has no owner yet. */
export function meetingsIn(language: Language): Meeting[] {
  const say = (french: string, english: string) => (language === 'fr' ? french : english)

  // Summary and decision serve twice, as spoken lines and as extracted fields, which keeps both in
  // step. Without `actionItems` a meeting adds no action.
  function meeting(offset: number, summary: string, decision: string, actionItems: object[] = []): Meeting {
    // The company is the second word of the contact's name: "Paul Lemoine" gives "Lemoine". A
    // contact therefore needs a first name and a surname.
    const attendees = [
      { name: COORDINATOR, role: 'OPC', company: 'Cabinet Vidal' },
      ...[GO, MEX, ELEC].map(({ contact }) => ({ name: contact, role: null, company: contact.split(' ')[1] })),
    ]
    // Meetings are a week apart: the one at -14 announces -7, which is the day of the second.
    const nextMeeting = { date: day(offset + 7), location: say('Base vie', 'Site office'), agenda: null }
    const decisions = [{ description: decision, context: null }]
    return {
      day: day(offset),
      transcript: `${COORDINATOR} : ${summary}\n${GO.contact} : ${decision}`,
      extraction: { language, summary, attendees, decisions, actionItems, blockers: [], defects: [], nextMeeting },
    }
  }

  // The last summary names 20 October in plain words, which is `day(12)`, the deadline of its
  // second action; moving the films' day means changing that text too. That action carries A-014,
  // already in the tracker, while the other has no reference: the tracker ends at A-017, and the
  // film looks for the new one as A-018.
  return [
    meeting(
      -14,
      say(
        'Le gros œuvre du bâtiment B est achevé. Le balcon B12 est à reprendre avant l’étanchéité.',
        'The structure of building B is complete. Balcony B12 must be repaired before it is waterproofed.',
      ),
      say('La grue est démontée à la fin du mois.', 'The crane comes down at the end of the month.'),
    ),
    meeting(
      -7,
      say(
        'Les essais béton sont conformes. Les baies du deuxième étage sont prêtes à recevoir les fenêtres.',
        'The concrete tests comply. The openings on the second floor are ready for the windows.',
      ),
      say('Les livraisons passent désormais par le portail nord.', 'Deliveries now come through the north gate.'),
    ),
    meeting(
      0,
      say(
        'Les fenêtres du bâtiment B arrivent le 20 octobre, avec une semaine de retard. Les baies seront protégées d’ici là.',
        'The windows of building B arrive on 20 October, one week late. The openings will be protected until then.',
      ),
      say('Les cloisons commencent par le rez-de-chaussée.', 'The partitions begin on the ground floor.'),
      [
        {
          description: say('Bâcher les baies du deuxième étage', 'Cover the openings on the second floor'),
          owner: null,
          deadline: day(4),
          priority: 'high',
          trade: 'GO',
          actionRef: null,
        },
        {
          description: say('Livrer les fenêtres du bâtiment B', 'Deliver the windows of building B'),
          owner: MEX.contact,
          deadline: day(12),
          priority: 'high',
          trade: 'MEX',
          actionRef: 'A-014',
        },
      ],
    ),
  ]
}
