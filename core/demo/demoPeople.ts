// The people and firms of the demonstration dossier, all made up. Each name is written once, here: the register's owners
// are matched to the attendance of a meeting by it.

import type { Firm, Stakeholder } from '../siteRecords.ts'
import { DEMO_SITE_ID } from '../settings.ts'

/**
 * The trade codes serve as keys here and in PEOPLE, and ContractedTrade is made of the keys that
 * both share. A new trade needs an entry in both; with only one, action() and contractor() refuse
 * its code when types are checked. 'coordinator' drops out of that type by itself, as PEOPLE has
 * no such key.
 */
export const COMPANIES = {
  coordinator: 'Lanvaux Coordination',
  client: 'Penhoat Promotion',
  designer: 'Atelier Haute-Laisse architectes',
  safety: 'Riallan Prévention',
  GO: 'Rozec Construction',
  ETA: 'Étanchéité du Ninian',
  MEX: 'Menuiseries Tréhorval',
  CVC: 'Thermique de l’Aven',
  ELEC: 'Lanvezel Électricité',
  PLA: 'Plâtrerie des Genêts',
  MIN: 'Agencement du Ribin',
  PEI: 'Peintures Morvaël',
  ASC: 'Ascenseurs Lévarec',
  SER: 'Métallerie Houarnec',
} as const

/**
 * A trade code leads to that trade's contact, so action() finds an owner by PEOPLE[trade]; actions
 * of 'OPC' take the director instead.
 */
export const PEOPLE = {
  director: 'Hélène Kerdraon',
  assistant: 'Youenn Prado',
  client: 'Denis Abgrall',
  designer: 'Tristan Quéméner',
  safety: 'Maud Riallan',
  GO: 'Moussa Diarra',
  ETA: 'Gaël Salaün',
  MEX: 'Loïc Tanguy',
  CVC: 'Clara Floch',
  ELEC: 'Rémi Bodénan',
  PLA: 'Nadia Cozic',
  MIN: 'Anaïs Le Dantec',
  PEI: 'Sandrine Guivarch',
  ASC: 'Karim Benhaddou',
  SER: 'Stéphane Morvan',
} as const

/** The trades that have a contractor on the site. */
export type ContractedTrade = Exclude<keyof typeof COMPANIES & keyof typeof PEOPLE, 'client' | 'designer' | 'safety'>

/**
 * The member ids are plain strings that the reports repeat as authorId, as report 18 does with the
 * assistant's, so renaming one here means renaming it there. Members who appear nowhere else in
 * the dossier have their names written in place.
 */
export const DEMO_FIRM: Firm = {
  id: 'lanvaux-coordination',
  branding: {
    name: `${COMPANIES.coordinator} — OPC`,
    accent: 'brique',
    footerLine: `${COMPANIES.coordinator} — 7, rue des Charrons, 56998 Saint-Évran — RCS Vannes 912 407 356`,
    whiteLabel: false,
  },
  members: [
    {
      id: 'helene-kerdraon',
      name: PEOPLE.director,
      role: 'Directrice, coordinatrice OPC',
      initials: 'HK',
      accessRole: 'owner',
    },
    {
      id: 'bertrand-autret',
      name: 'Bertrand Autret',
      role: 'Coordinateur OPC principal',
      initials: 'BA',
      accessRole: 'admin',
    },
    { id: 'ines-marchal', name: 'Inès Marchal', role: 'Coordinatrice OPC', initials: 'IM', accessRole: 'member' },
    { id: 'youenn-prado', name: PEOPLE.assistant, role: 'Assistant technique', initials: 'YP', accessRole: 'member' },
  ],
}

// .example is a domain that nobody can own: a reminder sent from the demonstration reaches no one.
export const DEMO_STAKEHOLDERS: Stakeholder[] = [
  contractor('GO', 'moussa.diarra@rozec-construction.example', true),
  contractor('ETA', 'gael.salaun@etancheite-ninian.example', true),
  contractor('MEX', 'loic.tanguy@menuiseries-trehorval.example', true),
  contractor('CVC', 'clara.floch@thermique-aven.example', true),
  contractor('ELEC', 'remi.bodenan@lanvezel-electricite.example', true),
  contractor('PLA', 'nadia.cozic@platrerie-genets.example', true),
  contractor('MIN', 'anais.ledantec@agencement-ribin.example', false),
  contractor('PEI', 'sandrine.guivarch@peintures-morvael.example', false),
  contractor('ASC', 'karim.benhaddou@ascenseurs-levarec.example', false),
  contractor('SER', 'stephane.morvan@metallerie-houarnec.example', false),
]

/**
 * Builds one trade's stakeholder; only the address and the summons differ by more than the trade
 * code.
 */
function contractor(trade: ContractedTrade, email: string, summoned: boolean): Stakeholder {
  // The id, 'i-kpr-go' for 'GO', is built the same way in action() as stakeholderId, so both
  // spellings must change together.
  return {
    id: `i-kpr-${trade.toLowerCase()}`,
    siteId: DEMO_SITE_ID,
    tradeCode: trade,
    company: COMPANIES[trade],
    contact: PEOPLE[trade],
    email,
    summoned,
    receives: 'all',
  }
}
