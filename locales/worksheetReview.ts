import { texts } from './pair.ts'

// How far a model's review of a worksheet has come, as `dossier.…`. Each text in French, then in English.
export const worksheetReview = texts({
  'review.theModel': ['le modèle', 'the model'],
  'review.inProgress': ['Relecture par {{name}} en cours', 'Review by {{name}} in progress'],
  'review.elapsed': [
    '{{seconds}} s — la première version reste lisible',
    '{{seconds}} s — the first version stays readable',
  ],
  'review.doneUnchecked': ['Relue par {{name}} en {{seconds}} s', 'Reviewed by {{name}} in {{seconds}} s'],
  'review.done': [
    'Relue par {{name}} en {{seconds}} s — chaque citation vérifiée dans sa pièce',
    'Reviewed by {{name}} in {{seconds}} s — every citation checked in its document',
  ],
  'review.failed': ['Relecture impossible · première version conservée', 'Review impossible · first version kept'],
  'review.failedReason': [
    'Relecture impossible — {{reason}} · première version conservée',
    'Review impossible — {{reason}} · first version kept',
  ],
  'review.kept': [
    'Version conservée · la relecture du modèle n’a pas été appliquée',
    'Version kept · the model’s review was not applied',
  ],
  'review.keptReason': [
    'Version conservée — {{reason}} · la relecture du modèle n’a pas été appliquée',
    'Version kept — {{reason}} · the model’s review was not applied',
  ],
})

// `store.…`: why it failed or was not taken over.
export const reviewFailures = texts({
  'reason.modelUnreachable': ['le service du modèle ne répond pas', 'the model’s service is not answering'],
  'reason.keyRefused': ['clé refusée par le fournisseur', 'key refused by the provider'],
  'reason.modelNotFound': ['déploiement ou modèle introuvable', 'deployment or model not found'],
  'reason.noCredit': [
    'le fournisseur refuse de facturer : paiement à l’usage non activé, crédit épuisé ou plafond de dépense atteint',
    'the provider refuses to bill: pay-as-you-go not switched on, credit exhausted or spending limit reached',
  ],
  'reason.outOfMemory': [
    'le modèle demande plus de mémoire que la machine n’en a de libre',
    'the model needs more memory than the machine has free',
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
