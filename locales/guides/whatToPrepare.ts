import { texts } from '../pair.ts'

// What to have at hand for the two long guides.
export const whatToPrepare = texts({
  'prepare.lead': [
    'Il vous faut l’adresse email du cabinet, ses coordonnées de facturation et une carte autorisée pour cette dépense, que la banque peut demander de confirmer.',
    'You need the firm’s email address, its billing details and a card authorised for this expense, which the bank may ask you to confirm.',
  ],
  'prepare.organisation': [
    'Un compte personnel est déjà ouvert dans votre navigateur ? Vérifiez quelle organisation portera la dépense avant d’activer la facturation.',
    'Is your browser already signed in to a personal account? Check which organisation will carry the expense before you enable billing.',
  ],
  'prepare.card': [
    'La carte est celle du gérant ou du cabinet : personne n’avance son propre argent pour un usage professionnel.',
    'The card is the manager’s or the firm’s: nobody advances their own money for a professional use.',
  ],
  'prepare.invoice': [
    'La facture portera la raison sociale du cabinet, son adresse et, si le fournisseur le demande, son numéro de TVA intracommunautaire. Quillbeam ne donne pas de conseil fiscal.',
    'The invoice will carry the firm’s registered name, its address and, if the provider asks, its intra-community VAT number. Quillbeam gives no tax advice.',
  ],
  'prepare.bank': [
    'Gardez sous la main le téléphone sur lequel la banque demande ses confirmations.',
    'Keep at hand the phone on which the bank asks for its confirmations.',
  ],
  'prepare.english': [
    'Le site du fournisseur, sa « console », peut être en anglais : chaque étape donne le libellé exact, puis sa traduction.',
    'The provider’s web site, its “console”, may be in English only: each step gives the label as it stands there.',
  ],
  'prepare.noPower': [
    'Vous ne pouvez pas autoriser le paiement ? Transmettez ce guide à la personne qui le peut ; votre progression reste sur ce poste.',
    'You cannot authorise the payment? Pass this guide to the person who can; your progress stays on this machine.',
  ],
})
