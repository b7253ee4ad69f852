import { texts } from '../pair.ts'

// What a model costs, the mail to whoever pays for it, and the monthly limit set at the provider. Each text in French,
// then in English.
export const costsAndPayer = texts({
  'cost.title': ['Quel coût prévoir ?', 'What should it cost?'],
  'cost.unknown': [
    'Quillbeam est gratuit pendant sa bêta. Un fournisseur distant facture son usage à part : le montant dépend du modèle, du volume de texte envoyé et produit, des images traitées et de la durée des enregistrements transcrits. Chaque nouvelle génération ajoute à la consommation.',
    'Quillbeam is free during its beta. A remote provider bills its use separately: the amount depends on the model, the volume of text sent and produced, the images processed and the length of the recordings transcribed. Each new generation adds to the consumption.',
  ],
  'cost.noEstimate': [
    'Nous n’avons pas encore d’estimation fiable par réunion. Réglez le plafond de dépense chez le fournisseur avant le premier essai : une simple alerte n’arrête aucun appel. Quillbeam ne vérifie pas ces réglages et ne garantit aucun maximum.',
    'We have no reliable estimate per meeting yet. Set the provider’s spending controls before the first try: an alert alone stops no call. Quillbeam neither checks those settings nor guarantees a maximum.',
  ],
  'cost.local': [
    'Un modèle qui tourne sur votre ordinateur n’entraîne aucune facturation distante.',
    'A model that runs on your own computer brings no remote billing.',
  ],

  'payer.title': ['La facturation est gérée par une autre personne ?', 'Is billing handled by someone else?'],
  'payer.body': [
    'Transmettez-lui ce guide. Faites saisir la clé sur ce poste, ou passez par le gestionnaire de mots de passe du cabinet — jamais par email.',
    'Pass this guide on to them. Have the key typed on this machine, or passed through the practice’s password manager — never by email.',
  ],
  'payer.mail': ['Préparer un email', 'Prepare an email'],
  'payer.pageComing': [
    'Les étapes voyagent dans le message : le texte de ce guide fait foi.',
    'The steps travel inside the message: the text of this guide is the reference.',
  ],
  'payer.subject': [
    'Quillbeam — ouvrir un accès modèle chez {{brand}}',
    'Quillbeam — opening model access at {{brand}}',
  ],
  'payer.needsAccount': [
    'il faut ouvrir un compte chez {{brand}}, activer la facturation, régler un plafond mensuel et créer une clé d’accès',
    'an account has to be opened at {{brand}}, billing enabled, a monthly limit set and an API key created',
  ],
  'payer.needsResource': [
    'il faut une ressource {{brand}} avec un déploiement, dans le contrat que le cabinet a déjà, puis la clé de cette ressource et l’adresse de son point de terminaison',
    'an {{brand}} resource with a deployment is needed under the firm’s existing contract, then that resource’s key and the address of its endpoint',
  ],
  'payer.mailBody': [
    'Bonjour,\n\nPour que Quillbeam relise les feuilles de travail du chantier, {{needs}}.\n\nLes étapes :\n\n{{steps}}\n\nMerci de saisir la clé directement sur le poste, ou de la transmettre par le gestionnaire de mots de passe du cabinet — jamais par email.\n',
    'Hello,\n\nFor Quillbeam to review the site’s worksheets, {{needs}}.\n\nThe steps:\n\n{{steps}}\n\nPlease type the key directly on the machine, or pass it through the firm’s password manager — never by email.\n',
  ],

  'cap.title': [
    'Quel plafond mensuel avez-vous réglé chez {{brand}} ?',
    'What monthly limit did you set at {{brand}}?',
  ],
  'cap.amount': ['Montant', 'Amount'],
  'cap.currency': ['Devise', 'Currency'],
  'cap.scope': ['Portée', 'Scope'],
  'cap.dedicated': ['Pour ce poste uniquement', 'For this machine only'],
  'cap.shared': ['Partagé avec d’autres usages', 'Shared with other uses'],
  'cap.unknown': ['Je ne sais pas', 'I don’t know'],
  'cap.save': ['Enregistrer le plafond déclaré', 'Save the declared limit'],
  'cap.saved': [
    'Plafond déclaré : {{amount}} {{currency}} · {{scope}}',
    'Declared limit: {{amount}} {{currency}} · {{scope}}',
  ],
  'cap.savedUnknown': ['Plafond non connu — déclaré tel quel.', 'Limit not known — declared as such.'],
  'cap.clear': ['Effacer', 'Clear'],
  'cap.hint': [
    'Cette information reste sur ce poste. Quillbeam ne peut ni la vérifier ni modifier ce plafond.',
    'This stays on this machine. Quillbeam can neither verify nor change that limit.',
  ],
})
