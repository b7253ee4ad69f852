import { texts } from './pair.ts'

// The words of the trade, wherever a record is shown. Each text in French, then in English.
export const labels = texts({
  coordinatorTitle: ['OPC', 'Coordinator'],

  'pieceKind.report': ['Compte-rendu', 'Report'],
  'pieceKind.email': ['Email reçu', 'Email received'],
  'pieceKind.teams': ['Réunion en ligne', 'Online meeting'],
  'pieceKind.plan': ['Plan', 'Drawing'],
  'pieceKind.schedule': ['Planning', 'Schedule'],
  'pieceKind.contract': ['Marché — CCTP', 'Contract — specifications'],
  'pieceKind.pv': ['PV — essais', 'Test record'],
  'pieceKind.doe': ['DOE', 'As-built file'],
  'pieceKind.photos': ['Photos', 'Photos'],
  'pieceKind.note': ['Note de visite', 'Site visit note'],
  'pieceKind.reminder': ['Relance envoyée', 'Reminder sent'],
  'pieceKind.worksheet': ['Feuille de travail', 'Worksheet'],

  // The prefixes of piece references, the same in both languages.
  'pieceTag.report': ['CR', 'CR'],
  'pieceTag.email': ['EM', 'EM'],
  'pieceTag.teams': ['TM', 'TM'],
  'pieceTag.plan': ['PL', 'PL'],
  'pieceTag.schedule': ['PG', 'PG'],
  'pieceTag.contract': ['MA', 'MA'],
  'pieceTag.pv': ['PV', 'PV'],
  'pieceTag.doe': ['DO', 'DO'],
  'pieceTag.photos': ['PH', 'PH'],
  'pieceTag.note': ['NT', 'NT'],
  'pieceTag.reminder': ['RL', 'RL'],
  'pieceTag.worksheet': ['FT', 'FT'],

  'reportStatus.draft': ['Brouillon — à relire', 'Draft — to review'],
  'reportStatus.preparation': ['Diffusion en cours', 'Issuing'],
  'reportStatus.issued': ['Diffusé', 'Issued'],
  'reportStatus.partial': ['Diffusion partielle', 'Partly issued'],
  'reportStatus.failed': ['Échec de diffusion', 'Issue failed'],

  'reportType.site-meeting': ['Réunion de chantier', 'Site meeting'],
  'reportType.visit': ['Visite de site', 'Site visit'],
  'reportType.arbitration': ['Réunion d’arbitrage', 'Arbitration meeting'],
  'reportType.teams-meeting': ['Réunion Teams', 'Teams meeting'],

  'sitePhase.earthworks': ['Terrassement', 'Earthworks'],
  'sitePhase.structural-work': ['Gros œuvre', 'Structural work'],
  'sitePhase.weathertight': ['Clos couvert', 'Weathertight envelope'],
  'sitePhase.secondary-trades': ['Corps d’état secondaires', 'Secondary trades'],
  'sitePhase.finishing': ['Finitions', 'Finishing'],
  'sitePhase.acceptance': ['Réception', 'Handover'],
})
