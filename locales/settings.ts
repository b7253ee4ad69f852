import { modelSettings } from './modelSettings.ts'
import { texts } from './pair.ts'

// Each text in French, then in English.
export const settings = texts({
  title: ['Réglages', 'Settings'],

  'sites.title': ['Chantiers', 'Sites'],
  'sites.tagline': ['un dossier = un chantier', 'one folder = one site'],
  'sites.open': ['ouvert', 'open'],
  'sites.demo': [
    'Chantier de démonstration — données fictives, 15 juillet 2026',
    'Demo site — fictional data, 15 July 2026',
  ],
  'sites.folder': ['Dossier', 'Folder'],
  'sites.revealTitle': ['Ouvrir le dossier dans le Finder — {{dir}}', 'Open the folder in the Finder — {{dir}}'],
  'sites.remove': ['Retirer', 'Remove'],
  'sites.removeTitle': [
    'Retire le chantier du bureau et efface ce que Quillbeam en sait — le dossier sur le disque n’est pas touché',
    'Removes the site from the desk and erases what Quillbeam knows about it — the folder on disk is not touched',
  ],
  'sites.removeConfirm': [
    'Les feuilles, les actions ouvertes à la main, les reports, les adresses des intervenants et la fiche seront effacés. Le dossier sur le disque n’est pas touché.',
    'Worksheets, actions opened by hand, postponements, stakeholder addresses and the site sheet will be erased. The folder on disk is not touched.',
  ],
  'sites.confirmRemove': ['Confirmer le retrait', 'Confirm removal'],
  'sites.openFolder': ['Ouvrir un dossier de chantier…', 'Open a site folder…'],
  'sites.hint': [
    'Comptes-rendus, plans, plannings, marchés, PV d’essais, DOE, photos, emails glissés depuis Outlook (.msg, .eml), classeur du registre (.xlsx) : tout est lu sur place, et le dossier reste surveillé.',
    'Reports, drawings, schedules, contracts, test records, as-built files, photos, emails dragged from Outlook (.msg, .eml), the register workbook (.xlsx): all is read in place, and the folder stays watched.',
  ],

  'accounts.title': ['Comptes', 'Accounts'],
  'accounts.tagline': ['votre messagerie, à vous', 'your mailbox, yours'],
  'accounts.hint': [
    'Avec le compte Microsoft du cabinet, Quillbeam relève toutes les dix minutes le dossier Outlook de chaque chantier et envoie depuis votre boîte, chaque envoi sur votre clic. La connexion se fait dans le navigateur, chez Microsoft : Quillbeam ne voit jamais votre mot de passe.',
    'With the firm’s Microsoft account, Quillbeam checks each site’s Outlook folder every ten minutes and sends from your mailbox, each send on your click. Signing in happens in the browser, at Microsoft: Quillbeam never sees your password.',
  ],
  'accounts.connected': [
    'Quillbeam lit le dossier Outlook de chaque chantier et envoie relances et comptes-rendus depuis votre boîte, toujours sur votre clic. Chaque message relevé devient un fichier du dossier du chantier.',
    'Quillbeam reads each site’s Outlook folder and sends reminders and reports from your mailbox, always on your click. Every fetched message becomes a file of the site’s dossier.',
  ],
  'accounts.connect': ['Se connecter avec Microsoft', 'Sign in with Microsoft'],
  'accounts.connecting': ['Connexion dans le navigateur…', 'Signing in in the browser…'],
  'accounts.disconnect': ['Déconnecter', 'Disconnect'],

  'documentLanguage.title': ['Langue des documents', 'Language of the documents'],
  'documentLanguage.auto': ['Comme l’application', 'Same as the application'],
  'documentLanguage.hint': [
    'La langue dans laquelle partent vos documents — comptes-rendus, relances, feuilles de travail —, quelle que soit celle de l’application : on peut travailler en anglais et diffuser en français. Un compte-rendu déjà diffusé garde la langue dans laquelle il a été écrit.',
    'The language your documents go out in — reports, reminders, worksheets — whatever the application’s own: you can work in English and issue French reports. A report already issued keeps the language it was written in.',
  ],

  ...modelSettings,
  'model.title': ['Modèle', 'Model'],
  'model.localOnlyTitle': ['Modèles sur ce poste uniquement', 'Models on this machine only'],
  'model.localOnlyDetail': [
    'Quillbeam n’appelle aucun fournisseur hors de ce poste. Un modèle local (Ollama) reste possible ; l’essai de connexion est bloqué lui aussi.',
    'Quillbeam calls no provider off this machine. A local model (Ollama) stays possible; the connection test is blocked too.',
  ],

  'firm.title': ['Cabinet', 'Firm'],
  'firm.name': ['Nom du cabinet', 'Firm name'],
  'firm.namePlaceholder': ['Cabinet Exemple', 'Example & Partners'],
  'firm.yourName': ['Votre nom', 'Your name'],
  'firm.yourNamePlaceholder': ['Prénom Nom', 'First name Last name'],
  'firm.yourTitle': ['Votre titre', 'Your title'],
  'firm.yourTitleHint': [
    'Il suit votre nom sur les documents : OPC, Pilote de chantier, Coordinatrice OPC… Laissé vide, il suit la langue des documents.',
    'It follows your name on documents: Coordinator, Site manager, Project planner… Left empty, it follows the language of the documents.',
  ],
  'firm.hint': [
    'Ils signent les feuilles, les relances et le pied de chaque compte-rendu.',
    'They sign the worksheets, the reminders and the footer of every report.',
  ],
  'firm.hintDemo': [
    'Le chantier de démonstration garde son cabinet fictif ; vos noms valent pour vos chantiers.',
    'The demo site keeps its fictional firm; your names apply to your own sites.',
  ],

  'privacy.title': ['Confidentialité', 'Privacy'],
  'privacy.tagline': ['rien ne part sans votre accord', 'nothing leaves without your consent'],
  'privacy.usage': ['Mesure d’usage', 'Usage measurement'],
  'privacy.errors': ['Rapports d’erreur', 'Error reports'],
  'privacy.notConfigured': [
    'Cette version n’a pas de destination configurée : rien ne part, quel que soit le réglage.',
    'This build has no destination configured: nothing leaves, whatever the setting.',
  ],

  'feedback.title': ['Retours', 'Feedback'],

  'toast.firmSaved': ['Cabinet enregistré', 'Firm saved'],
  'toast.accountDisconnected': ['Compte déconnecté', 'Account disconnected'],
  'toast.accountDisconnectedDetail': [
    'Les relevés s’arrêtent ; les fichiers déjà relevés restent au dossier.',
    'Fetching stops; files already fetched stay in the dossier.',
  ],
  'toast.siteRemoved': ['Chantier retiré', 'Site removed'],
  'toast.siteRemovedDetail': ['{{name}} — le dossier reste sur le disque.', '{{name}} — the folder stays on disk.'],
  'toast.removeFailed': ['Action indisponible', 'Action unavailable'],
  'toast.removeFailedDetail': [
    'Terminez les opérations en cours puis réessayez.',
    'Finish the operations in progress, then try again.',
  ],
})
