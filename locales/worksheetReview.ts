import { texts } from './pair.ts'

// What became of a worksheet's proposals and of its review by a model, as `store.…`. The worksheet itself is worded in
// core/wording/worksheets.ts. Each text in French, then in English.
export const reviewFailures = texts({
  'reason.modelUnreachable': ['le service du modèle ne répond pas', 'the model’s service is not answering'],
  'reason.keyRefused': ['clé refusée par le fournisseur', 'key refused by the provider'],
  'reason.modelNotFound': ['déploiement ou modèle introuvable', 'deployment or model not found'],
  'reason.noCredit': [
    'le fournisseur ne facture plus : crédit épuisé ou plafond de dépense atteint',
    'the provider no longer bills: credit exhausted or spending limit reached',
  ],
  'reason.rateOrCredit': [
    'le fournisseur a refusé : limite de débit ou crédit épuisé',
    'the provider refused: throughput limit or exhausted credit',
  ],
  'reason.providerAnswered': ['le fournisseur a répondu {{status}}', 'the provider answered {{status}}'],
  'reason.modelTimeout': ['le modèle a dépassé le délai', 'the model timed out'],
  'reason.modelUnusable': ['la réponse du modèle était inutilisable', 'the model’s answer was unusable'],
  'reason.treatmentChanged': [
    'le traitement a été éteint ou modifié entre-temps',
    'the treatment was switched off or changed meanwhile',
  ],
  'reason.keyUnreadable': [
    'la clé enregistrée est illisible sur ce poste',
    'the saved key cannot be read on this machine',
  ],
  'reason.noModel': ['aucun modèle configuré', 'no model configured'],

  'rewrite.keptArchived': ['vous l’aviez classée au dossier', 'you had filed it in the dossier'],
  'rewrite.keptEdited': ['vous aviez modifié un brouillon', 'you had edited a draft'],
  'rewrite.keptHandled': ['vous aviez déjà traité une proposition', 'you had already handled a proposal'],
})
