import { texts } from '../pair.ts'

// The connections that are there: trying, changing and removing them. Each text in French, then in English.
export const manageConnection = texts({
  'saved.proposed': ['Enregistré sur ce poste, pas encore activé.', 'Saved on this machine, not activated yet.'],
  'saved.partly': [
    'Il peut prendre en charge d’autres traitements, pas encore activés.',
    'It can cover further treatments, not activated yet.',
  ],
  'saved.remove': ['Retirer {{brand}} de ce poste', 'Remove {{brand}} from this machine'],
  'saved.unused': [
    'Enregistré sur ce poste ; aucun traitement ne s’en sert.',
    'Saved on this machine; no treatment uses it.',
  ],

  'manage.technical': ['Paramètres techniques', 'Technical settings'],
  'manage.technicalHide': ['Masquer les paramètres techniques', 'Hide the technical settings'],
  'manage.title': ['La connexion', 'The connection'],
  'manage.try': ['Refaire l’essai sur la démonstration', 'Run the test on the demonstration again'],
  'manage.guide': ['Revoir le guide {{brand}}', 'Review the {{brand}} guide'],
  'manage.change': ['Changer de fournisseur', 'Change provider'],
  'manage.spend': ['Dépenses', 'Spending'],
  'manage.remove': ['Retirer de ce poste', 'Remove from this machine'],
  'manage.revoke': ['Révoquer la clé chez {{brand}}', 'Revoke the key at {{brand}}'],
  'manage.spendComing': [
    'Quillbeam ne tient pas le compte de vos dépenses à l’écran : c’est la facture du fournisseur qui fait foi.',
    'Quillbeam shows no account of your spending: the provider’s invoice is what counts.',
  ],
  'manage.removeHint': [
    'Le retrait efface la copie locale de la clé et arrête les appels à venir. Il ne révoque pas la clé chez le fournisseur et n’efface pas les dépenses déjà faites.',
    'Removing deletes the local copy of the key and stops future calls. It neither revokes the key at the provider nor erases spending already incurred.',
  ],
  'manage.removeHintNoKey': [
    'Le retrait arrête les appels à venir. Ollama et ses modèles restent installés.',
    'Removing stops future calls. Ollama and its models stay installed.',
  ],
})

// `settings.…`: the notices once one was saved or removed.
export const connectionNotices = texts({
  'toast.modelProposed': ['Modèle enregistré — pas encore activé', 'Model saved — not activated yet'],
  'toast.modelProposedDetail': [
    'Rien ne part de ce poste tant que vous n’avez pas autorisé les traitements.',
    'Nothing leaves this machine until you have authorised the treatments.',
  ],
  'toast.keyRemoved': ['Clé retirée', 'Key removed'],
  'toast.keyRemovedDetail': [
    'Quillbeam ne rédige plus que la première version des feuilles jusqu’à la prochaine clé.',
    'Quillbeam only writes the first version of the worksheets until the next key.',
  ],
  'toast.modelProposedBesideDetail': [
    'Les traitements proposés n’enverront rien avant que vous les activiez dans Réglages › Traitements.',
    'The proposed treatments will send nothing before you activate them in Settings › Treatments.',
  ],
  'toast.connectionRemoved': ['Connexion retirée', 'Connection removed'],
  'toast.othersGoOnDetail': [
    'Les traitements confiés à un autre accès continuent.',
    'The treatments entrusted to another access go on.',
  ],
  'toast.otherSavedDetail': [
    'Un autre accès est enregistré sur ce poste : « Vérifier, puis activer » le met en service.',
    'Another access is saved on this machine: “Check, then activate” puts it into service.',
  ],
  'toast.nothingRemoved': ['Rien n’a été retiré', 'Nothing was removed'],
})
