import { texts } from '../pair.ts'

// The connection page: its frame, the choice of a provider, and the connection in use.
export const page = texts({
  title: ['Connecter un modèle', 'Connect a model'],
  back: ['Retour', 'Back'],
  haveKey: ['J’ai déjà une clé', 'I already have a key'],
  keepConnection: ['Garder la connexion actuelle', 'Keep the current connection'],
  without: ['Continuer sans modèle', 'Continue without a model'],
  withoutState: ['Sans modèle, par choix.', 'Without a model, by choice.'],
  withoutUndo: ['Revenir sur ce choix', 'Change this choice'],
  withoutToast: ['Sans modèle', 'Without a model'],
  withoutToastDetail: [
    'Quillbeam continue de rédiger la première version des feuilles. Vous pourrez connecter un modèle quand vous voudrez.',
    'Quillbeam keeps writing the first version of the worksheets. You can connect a model whenever you want.',
  ],

  'lead.one': [
    'Quillbeam rédige déjà une première version de chaque feuille, avec ses sources.',
    'Quillbeam already writes a first version of every worksheet, with its sources.',
  ],
  'lead.two': [
    'Un modèle peut la relire et l’améliorer. Le fournisseur que vous choisissez reçoit alors votre question, la fiche du chantier, des extraits des pièces retenues, la première version de la feuille, le registre des actions en entier et la liste des intervenants avec leurs adresses email.',
    'A model can review and improve it. The provider that you choose then receives your question, the site sheet, excerpts of the pieces retained, the first version of the worksheet, the whole action register and the list of stakeholders with their email addresses.',
  ],
  'lead.three': [
    'Il y a deux façons de faire : vous connecter à un compte, sans clé à recopier, ou ouvrir un compte chez un fournisseur et copier sa clé d’accès. Dans les deux cas, l’usage est facturé par le fournisseur, jamais par Quillbeam.',
    'There are two ways: sign in to an account, with no key to copy, or open an account with a provider and copy its access key. Either way, the use is billed by the provider, never by Quillbeam.',
  ],
  orOwnKey: [
    'Votre cabinet a déjà ses comptes chez un fournisseur ? Ouvrez son guide : cinq étapes, et la clé reste sur ce poste.',
    'Your practice already has accounts with a provider? Open its guide: five steps, and the key stays on this machine.',
  ],
  recommended: ['Conseillé', 'Recommended'],
  openGuide: ['Ouvrir le guide', 'Open the guide'],
  advancedShow: ['Autre fournisseur — Avancé', 'Another provider — Advanced'],
  advancedHide: ['Masquer les autres fournisseurs', 'Hide the other providers'],
  technicalHint: [
    'Le formulaire manuel : un point de terminaison compatible OpenAI, un déploiement Azure, un modèle local, ou le retrait d’une clé que ce poste ne sait plus lire.',
    'The manual form: an OpenAI-compatible endpoint, an Azure deployment, a local model, or the removal of a key that this machine can no longer read.',
  ],

  'cost.title': ['Quel coût prévoir ?', 'What should it cost?'],
  'cost.unknown': [
    'Quillbeam est gratuit pendant sa bêta. Un fournisseur distant facture son usage à part : le montant dépend du modèle, du volume de texte envoyé et produit, des images traitées et de la durée des enregistrements transcrits. Chaque nouvelle génération ajoute à la consommation.',
    'Quillbeam is free during its beta. A remote provider bills its use apart: the amount depends on the model, the volume of text sent and produced, the images processed and the length of the recordings transcribed. Each new generation adds to the consumption.',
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
})
