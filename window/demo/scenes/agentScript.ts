/*
 * Holds the question put to the agent and the fixed steps it goes through in answer. Six steps are
 * timed, ending at 1400, 2300, 3600, 4400, 6000 and 7200 ms, and the stage test expects those
 * figures on screen. The seventh is marked as waiting for the user and has no duration.
 */
import { COMPANIES } from '../../../core/demo/demoPeople.ts'

export const AGENT_QUESTION = 'Prépare la réunion de ce matin et relance les retardataires.'

interface AgentStep {
  /**
   * Not a unique key: two steps share `rediger`.
   */
  tool: string
  label: string
  detail: string
  /** In milliseconds. */
  duration: number
  /** It waits for the user, not for a time. */
  validation?: true
}

/**
 * The details are fixed texts, not computed from the site, so their counts and references have to
 * be kept in line with the demo data by hand.
 */
export const AGENT_PREPARE_REMINDERS: AgentStep[] = [
  {
    tool: 'lire_dossier',
    label: 'Lecture du dossier',
    detail: '25 pièces : comptes-rendus, emails, plans, planning, marché étanchéité, photos, notes',
    duration: 1400,
  },
  {
    tool: 'register',
    label: 'Registre d’actions',
    detail: '8 actions ouvertes · 3 en retard · A-098 reportée trois fois',
    duration: 900,
  },
  {
    tool: 'compare',
    label: 'Planning TCE ind. 7 vs engagements écrits',
    detail: 'Pose cage C prévue en S30, livraison annoncée le 24/07 · A-126 à mettre à jour',
    duration: 1300,
  },
  {
    tool: 'outlook',
    label: 'Boîte du chantier',
    detail: '3 emails porteurs d’engagements depuis le CR n°17',
    duration: 800,
  },
  {
    tool: 'rediger',
    label: 'Ordre du jour n°19',
    detail: '7 points : retards, échéances, engagements, décisions, réserves, sécurité, présences',
    duration: 1600,
  },
  {
    tool: 'rediger',
    label: 'Relances',
    detail: `${COMPANIES.ETA} (A-098, pénalités rappelées) · ${COMPANIES.GO} (A-104)`,
    duration: 1200,
  },
  {
    tool: 'validation',
    label: 'Validation',
    detail: 'Rien ne part sans vous : relisez, modifiez, envoyez.',
    duration: 0,
    validation: true,
  },
]
