import { texts } from '../pair.ts'

// The guide to Azure OpenAI. Each text in French, then in English.
export const azure = texts({
  'entry.azure.summary': [
    'Pour les cabinets déjà équipés : la ressource et ses déploiements viennent de votre administrateur.',
    'For firms already equipped: the resource and its deployments come from your administrator.',
  ],
})
