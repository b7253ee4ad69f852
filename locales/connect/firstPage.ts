import { texts } from '../pair.ts'

// The first page of "Connect a model": its introduction, and the ways to choose from. Each text in French, then in
// English.
export const firstPage = texts({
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
    'Un modèle peut la relire et l’améliorer. Le fournisseur que vous choisissez reçoit alors votre question, le nom et la commune du chantier, des extraits des pièces, la première version de la feuille, le registre des actions en entier, les intervenants avec leurs adresses email, votre nom et celui de vos collègues. Réglages › Traitements dit tout ce qui part.',
    'A model can review and improve it. The provider that you choose then receives your question, the site’s name and town, excerpts of the pieces, the first version of the worksheet, the whole action register, the stakeholders with their email addresses, your name and those of your colleagues. Settings › Treatments tells all that leaves.',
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
})
