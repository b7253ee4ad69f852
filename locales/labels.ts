import { texts } from './pair.ts'

// The words of the trade, wherever a record is shown. Each text in French, then in English.
export const labels = texts({
  coordinatorTitle: ['OPC', 'Coordinator'],

  'reportStatus.draft': ['Brouillon — à relire', 'Draft — to review'],
  'reportStatus.preparation': ['Diffusion en cours', 'Issuing'],
  'reportStatus.issued': ['Diffusé', 'Issued'],
  'reportStatus.partial': ['Diffusion partielle', 'Partly issued'],
  'reportStatus.failed': ['Échec de diffusion', 'Issue failed'],

  'reportType.site-meeting': ['Réunion de chantier', 'Site meeting'],
  'reportType.visit': ['Visite de site', 'Site visit'],
  'reportType.arbitration': ['Réunion d’arbitrage', 'Arbitration meeting'],
  'reportType.teams-meeting': ['Réunion Teams', 'Teams meeting'],
})
