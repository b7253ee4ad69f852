import { texts } from '../pair.ts'

// The Mistral guide. A French console label gives the console’s own English word first.
export const mistral = texts({
  'entry.mistral.summary': [
    'Feuilles et transcription. Fournisseur français, hébergé dans l’Union européenne par défaut.',
    'Worksheets and transcription. A French provider, hosted in the European Union by default.',
  ],
  'entry.mistral.footnote': [
    'Des exceptions existent selon les fonctions : consultez les conditions de Mistral pour les traitements que Quillbeam utilise.',
    'There are exceptions depending on the feature: see Mistral’s terms for the processing that Quillbeam uses.',
  ],
  'mistral.free.title': ['L’offre gratuite « Experiment »', 'The free « Experiment » tier'],
  'mistral.free.body': [
    'Mistral propose une offre gratuite, limitée en débit. Elle s’appelle désormais « Free mode » et elle est active dès l’ouverture du compte. Elle suffit pour essayer, sans garantie qu’elle tienne une réunion entière. Vous pouvez commencer par là et activer le paiement à l’usage plus tard.',
    'Mistral offers a free tier, limited in throughput. It is now called “Free mode” and is on from the start. It is enough for a try, with no guarantee that it carries a whole meeting. You can start there and enable pay-as-you-go later.',
  ],

  'mistral.account.title': ['Ouvrir le compte', 'Open the account'],
  'mistral.account.instruction': [
    'Créez le compte avec l’adresse email du cabinet. Ensuite, sur admin.mistral.ai, ouvrez « Workspaces », puis « New Workspace », et créez un espace de travail nommé « Quillbeam ».',
    'Create the account with the firm’s email address. Then, on admin.mistral.ai, open “Workspaces”, then “New Workspace”, and create one named “Quillbeam”.',
  ],
  'mistral.account.console': ['Workspace — Espace de travail', 'Workspace'],
  'mistral.account.expected': [
    'Le nom du cabinet en haut de la console, et le Workspace « Quillbeam » dans la liste.',
    'The firm’s name at the top of the console, and the Workspace “Quillbeam” in the list.',
  ],
  'mistral.account.confirmation': [
    'Le compte est ouvert et le Workspace existe',
    'The account is open and the Workspace exists',
  ],
  'mistral.account.fallback': [
    'Ouvrez le sélecteur d’organisation et de Workspace, en haut de la console.',
    'Open the organisation and Workspace selector at the top of the console.',
  ],
  'mistral.account.alt': [
    'La console de Mistral, sélecteur de Workspace ouvert',
    'Mistral’s console with the Workspace selector open',
  ],
  'mistral.account.note.organisation': [
    'Un compte personnel est peut-être déjà ouvert : vérifiez l’organisation qui portera la dépense.',
    'A personal account may already be signed in: check the organisation that will carry the expense.',
  ],
  'mistral.account.note.workspace': [
    'Un seul Workspace pour Quillbeam, pas un par chantier. Les trois OPC d’un cabinet partagent la même enveloppe chez Mistral ; leurs registres restent séparés, chacun sur son poste.',
    'One Workspace for Quillbeam, not one per site. A firm’s three coordinators share the same budget at Mistral; their registers stay separate, each on its own machine.',
  ],

  'mistral.billing.title': ['Activer la facturation', 'Enable billing'],
  'mistral.billing.instruction': [
    'Ouvrez la facturation, activez le paiement à l’usage (Pay-as-you-go), puis saisissez les coordonnées du cabinet et une carte autorisée.',
    'Open the billing section, enable pay-as-you-go, then enter the firm’s details and an authorised card.',
  ],
  'mistral.billing.console': ['Billing — Facturation', 'Billing'],
  'mistral.billing.expected': [
    'Un moyen de paiement enregistré, et un usage facturé par Mistral.',
    'A saved payment method, and usage billed by Mistral.',
  ],
  'mistral.billing.confirmation': [
    'La facturation est activée sur l’organisation du cabinet',
    'Billing is enabled on the firm’s organisation',
  ],
  'mistral.billing.fallback': [
    'Ouvrez l’administration du compte, puis « Billing ». Le paiement à l’usage s’active sous « Subscription » (admin.mistral.ai/subscription).',
    'Open the account administration, then “Billing”. Pay-as-you-go is switched on under “Subscription” (admin.mistral.ai/subscription).',
  ],
  'mistral.billing.alt': [
    'La page de facturation, avec un moyen de paiement enregistré',
    'The billing section with a saved payment method',
  ],
  'mistral.billing.note.payAsYouGo': [
    'Le paiement à l’usage est la voie normale : le compte paie ce qu’il consomme, appels de Quillbeam compris.',
    'Pay-as-you-go is the usual way: the account pays for what it uses, Quillbeam’s calls included.',
  ],
  'mistral.billing.note.free': [
    'Pour un simple essai, vous pouvez rester sur l’offre gratuite, décrite en tête de ce guide.',
    'For a simple try, you can stay on the free tier described at the top of this guide.',
  ],

  'mistral.spending_limit.title': ['Régler le plafond chez Mistral', 'Set the limit at Mistral'],
  'mistral.spending_limit.instruction': [
    'Dans la liste des Workspaces, ouvrez d’abord « Quillbeam ». Sous « Limits » (ou « Settings »), fixez son plafond de dépense mensuel, avant le premier appel facturé.',
    'In the list of Workspaces, open “Quillbeam” first. Under “Limits” (or “Settings”), set its monthly spending limit before the first billed call.',
  ],
  'mistral.spending_limit.console': ['Limits — Limites', 'Limits'],
  'mistral.spending_limit.expected': [
    'Le Workspace affiche un plafond mensuel, en euros ou en dollars.',
    'The Workspace shows a monthly limit, in euros or dollars.',
  ],
  'mistral.spending_limit.confirmation': [
    'Le plafond mensuel est réglé sur ce Workspace',
    'The monthly limit is set on that Workspace',
  ],
  'mistral.spending_limit.fallback': [
    'Sur admin.mistral.ai, ouvrez « Workspaces », puis « Quillbeam » et « Limits ».',
    'On admin.mistral.ai, open “Workspaces”, then “Quillbeam” and “Limits”.',
  ],
  'mistral.spending_limit.alt': [
    'Les limites d’un Workspace, plafond mensuel renseigné',
    'A Workspace’s limits with a monthly limit filled in',
  ],
  'mistral.spending_limit.note.workspace': [
    'Une fois le plafond atteint, Mistral refuse les appels (code 402). C’est votre seule vraie protection financière.',
    'Once the limit is reached, Mistral refuses the calls (code 402). It is your only real financial protection.',
  ],
  'mistral.spending_limit.note.organisation': [
    'Vérifiez qu’un plafond de l’organisation ne s’ajoute pas à celui du Workspace.',
    'Check that a limit on the organisation does not add to the Workspace’s.',
  ],

  'mistral.key.title': ['Créer la clé d’accès', 'Create the API key'],
  'mistral.key.instruction': [
    'La clé est un long mot de passe, avec lequel Quillbeam se présente chez Mistral. Dans le Workspace choisi, créez-en une nommée « Quillbeam » et copiez-la aussitôt.',
    'The key is a long password with which Quillbeam identifies itself to Mistral. In the chosen Workspace, create one named “Quillbeam” and copy it at once.',
  ],
  'mistral.key.console': ['API Keys — Clés d’accès', 'API Keys'],
  'mistral.key.expected': [
    'La clé s’affiche une fois, en entier, puis plus jamais.',
    'The key is shown once, in full, and never again.',
  ],
  'mistral.key.confirmation': ['La clé est créée et copiée', 'The key is created and copied'],
  'mistral.key.fallback': [
    'Choisissez « API Keys » dans le menu de gauche de la console.',
    'Choose “API Keys” in the console’s left menu.',
  ],
  'mistral.key.alt': ['La page des clés, avec la clé de Quillbeam', 'The keys page with Quillbeam’s key'],
  'mistral.key.note.once': [
    'La clé ne s’affiche qu’une fois. Si vous la perdez, créez-en une autre et supprimez l’ancienne.',
    'The key shows only once. If you lose it, create another and delete the old one.',
  ],
  'mistral.key.note.expiry': [
    'La fenêtre demande une date d’expiration. Notez-la : ce jour-là, la clé cesse de fonctionner et il en faut une autre.',
    'The dialog asks for an expiry date. Write it down: on that day the key stops working, and another is needed.',
  ],
  'mistral.key.note.perSeat': [
    'Si possible, une clé par poste ou par personne : on peut alors en retirer une sans arrêter les autres.',
    'Where possible, one key per machine or per person: one can then be withdrawn without stopping the others.',
  ],

  'mistral.test.title': ['Coller la clé et essayer', 'Paste the key and run the test'],
  'mistral.test.instruction': [
    'Collez la clé dans Quillbeam, puis lancez l’essai sur le chantier de démonstration.',
    'Paste the key into Quillbeam, then run the test on the demonstration site.',
  ],
  'mistral.test.expected': [
    'L’écran « Vérifier, puis activer », où l’essai montre la feuille avant et après relecture. Si la clé en remplace une en service, la ligne « Accès vérifié · Mistral » le confirme.',
    'The screen “Check, then activate”, where the test shows the worksheet before and after review. If the key replaces one in service, the line “Access verified · Mistral” confirms it.',
  ],
  'mistral.test.confirmation': ['La clé est enregistrée sur ce poste', 'The key is stored on this machine'],
  'mistral.test.alt': ['Le champ de la clé dans Quillbeam', 'The key field in Quillbeam'],
  'mistral.test.note.passwordManager': [
    'Quelqu’un d’autre détient la clé ? Faites-la saisir sur ce poste, ou passez par le gestionnaire de mots de passe du cabinet — jamais par email.',
    'Someone else holds the key? Have it typed on this machine, or passed through the firm’s password manager — never by email.',
  ],
  'mistral.test.note.lostKey': [
    'Clé perdue ? Revenez à l’étape 04 et créez-en une autre.',
    'Lost the key? Go back to step 04 and create another.',
  ],
  'mistral.test.note.recordings': [
    'L’essai ne porte pas sur l’audio, et Mistral n’annonce pas les formats m4a et mp4 des téléphones : essayez un court enregistrement avant une vraie réunion.',
    'The test does not cover audio, and Mistral does not list the m4a and mp4 formats of phones: try a short recording before a real meeting.',
  ],
})
