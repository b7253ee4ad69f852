import { texts } from './pair.ts'

// Each text in French, then in English.
export const settings = texts({
  title: ['Réglages', 'Settings'],

  'anchors.model': ['Modèle', 'Model'],
  'anchors.sites': ['Chantiers', 'Sites'],
  'anchors.accounts': ['Comptes', 'Accounts'],
  'anchors.firm': ['Cabinet', 'Firm'],
  'anchors.language': ['Langue', 'Language'],
  'anchors.privacy': ['Confidentialité', 'Privacy'],
  'anchors.errorLog': ['Journal', 'Log'],
  'anchors.feedback': ['Retour', 'Feedback'],
  'anchors.about': ['À propos', 'About'],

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

  'localFolder.title': ['Dossier local (démo)', 'Local folder (demo)'],
  'localFolder.none': ['Aucun dossier lié', 'No folder linked'],
  'localFolder.hint': [
    'Un fichier déposé dans ce dossier — depuis le gestionnaire de fichiers, un scanner ou une GED synchronisée — apparaît dans le fil du chantier de démonstration, lu par l’indexeur.',
    'A file dropped in this folder — from the file manager, a scanner or a synchronised document system — shows up in the demo site’s feed, read by the indexer.',
  ],
  'localFolder.pick': ['Choisir un dossier…', 'Choose a folder…'],
  'localFolder.unlink': ['Délier', 'Unlink'],
  'native.pick': [
    'Le choix du dossier local passe par la fenêtre native.',
    'Choosing the local folder goes through the native window.',
  ],

  'errorLog.title': ['Journal des erreurs', 'Error log'],
  'errorLog.tagline': ['sur ce poste · rien n’est envoyé', 'on this machine · nothing is sent'],
  'errorLog.nativeOnly': ['Disponible dans l’application native.', 'Available in the native application.'],
  'errorLog.hint': [
    'Ce que Quillbeam n’a pas réussi à faire — à joindre quand vous signalez un problème.',
    'What Quillbeam failed to do — attach it when you report a problem.',
  ],
  'errorLog.reveal': ['Afficher le fichier', 'Show the file'],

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

  'about.title': ['À propos', 'About'],

  'privacy.title': ['Confidentialité', 'Privacy'],
  'privacy.tagline': ['rien ne part sans votre accord', 'nothing leaves without your consent'],
  'privacy.usage': ['Mesure d’usage', 'Usage measurement'],
  'privacy.errors': ['Rapports d’erreur', 'Error reports'],
  'privacy.notConfigured': [
    'Cette version n’a pas de destination configurée : rien ne part, quel que soit le réglage.',
    'This build has no destination configured: nothing leaves, whatever the setting.',
  ],
  'privacy.hint': [
    'Hébergé dans l’Union européenne (PostHog). Aucun contenu de pièce, aucun nom, aucune adresse, aucune clé ne peut y figurer : la liste des champs est fermée et vérifiée avant chaque envoi ; ce qui attend part quand le poste est en ligne.',
    'Hosted in the European Union (PostHog). No document content, no name, no address, no key can appear there: the list of fields is closed and checked before every send; what is waiting leaves when the computer is online.',
  ],
  'privacy.queued_one': ['{{count}} événement en attente d’envoi.', '{{count}} event waiting to be sent.'],
  'privacy.queued_other': ['{{count}} événements en attente d’envoi.', '{{count}} events waiting to be sent.'],
  'privacy.lastSent': ['Dernier envoi accepté : {{at}}.', 'Last accepted send: {{at}}.'],
  'privacy.id': ['Identifiant d’installation', 'Installation identifier'],
  'privacy.idNone': ['aucun — rien n’est envoyé', 'none — nothing is sent'],
  'privacy.idHint': [
    'Généré à votre accord, retiré quand les deux mesures sont désactivées. C’est lui que vous citez pour demander l’effacement de ce qui a été envoyé.',
    'Generated when you consent, retired when both measures are off. It is the one you quote to ask for the erasure of what was sent.',
  ],
  'privacy.copy': ['Copier', 'Copy'],
  'privacy.copied': ['Copié', 'Copied'],
  'privacy.erase': ['Demander l’effacement', 'Request erasure'],
  'privacy.eraseSubject': ['Effacement des données de télémétrie', 'Erasure of telemetry data'],
  'privacy.eraseBody': [
    'Bonjour,\n\nMerci d’effacer les données de télémétrie liées à l’identifiant d’installation {{id}}.\n\n',
    'Hello,\n\nPlease erase the telemetry data linked to the installation identifier {{id}}.\n\n',
  ],
  'toast.localFolderLinked': ['Dossier local lié', 'Local folder linked'],
  'toast.localFolderLinkedDetail': [
    '{{dir}} — surveillé : les fichiers déposés apparaissent dans le fil.',
    '{{dir}} — watched: dropped files show up in the feed.',
  ],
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
