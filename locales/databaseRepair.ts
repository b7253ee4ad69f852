import { texts } from './pair.ts'

// When the database cannot be opened, as `main.…`: the offer to repair it, and what could not be saved. The maker's
// mailbox comes in as {{address}}. Each text in French, then in English.
export const databaseRepair = texts({
  'recovery.title': ['Quillbeam n’a pas pu ouvrir sa base', 'Quillbeam could not open its base'],
  'recovery.quit': ['Quitter', 'Quit'],
  'recovery.reveal': ['Afficher le fichier', 'Reveal the file'],
  'recovery.fresh': ['Réparer la base', 'Repair the base'],
  'recovery.later': ['Plus tard', 'Later'],
  'recovery.startupTitle': ['Quillbeam n’a pas pu démarrer', 'Quillbeam could not start'],
  'recovery.damaged': ['La base de Quillbeam est endommagée', 'Quillbeam’s base is damaged'],
  'recovery.detail': [
    'La base est le fichier {{path}}. Vos dossiers de chantier sur le disque ne sont pas concernés.\n\nVous pouvez la réparer maintenant : Quillbeam garde d’abord une copie vérifiée de la base et de ses journaux dans un dossier « quillbeam.db.preserved-… » à côté, reprend dans une base neuve tout ce qui peut encore être lu, puis vous dit ce qui manque. Vous pouvez aussi afficher le fichier, ou tout laisser en l’état et réessayer plus tard. Une récupération interrompue doit être terminée avant la réouverture. Si elle échoue encore, ne supprimez ni le fichier de récupération ni les copies : affichez ce dossier et contactez {{address}} pour être accompagné.\n\n{{reason}}\n\nSi une version corrigée existe, elle se télécharge pendant que cette fenêtre est ouverte et s’installe à la fermeture.',
    'The database is the file {{path}}. Your project folders on disk are not affected.\n\nYou can repair it now: Quillbeam first keeps a verified copy of the database and its journals in a neighbouring “quillbeam.db.preserved-…” folder, carries all that can still be read into a fresh database, then tells you what is missing. You can also reveal the file, or leave everything as it is and try again later. An interrupted recovery must finish before the database can reopen. If it still fails, do not delete the recovery marker or any copies: reveal this folder and contact {{address}} for assistance.\n\n{{reason}}\n\nIf a corrected version is available, it downloads while this window is open and installs when you quit.',
  ],
  'recovery.startupDetail': [
    'Aucune base n’a été effacée. Conservez le profil et ses sauvegardes. Vérifiez les droits d’accès et utilisez une version compatible avant de réessayer.\n\nBase : {{path}}\nErreur : {{reason}}',
    'No database has been cleared. Keep the profile and its backups. Check access permissions and use a compatible version before trying again.\n\nDatabase: {{path}}\nError: {{reason}}',
  ],

  'repaired.title': ['La base est réparée', 'The base is repaired'],
  'repaired.ok': ['Compris', 'Got it'],
  'repaired.nothing': ['Tout a pu être repris, rien ne manque.', 'Everything could be read, nothing is missing.'],
  'repaired.emptyTitle': ['La base n’a pas pu être relue', 'The base could not be read'],
  'repaired.empty': [
    'Rien n’a pu en être repris : Quillbeam repart d’une base vide, sans vos registres, vos comptes-rendus ni vos réglages. Vos dossiers de chantier sur le disque sont intacts : ouvrez-les à nouveau, leurs pièces seront relues.',
    'Nothing could be taken over from it: Quillbeam starts with an empty base, without your registers, your reports or your settings. Your site folders on disk are untouched: open them again, and their documents will be read anew.',
  ],
  'repaired.missing': ['Ceci n’a pas pu être relu :', 'This could not be read any more:'],
  'repaired.unnamed': ['Un chantier', 'A site'],
  'repaired.stakeholders_one': ['{{count}} intervenant', '{{count}} stakeholder'],
  'repaired.stakeholders_other': ['{{count}} intervenants', '{{count}} stakeholders'],
  'repaired.actions_one': ['{{count}} action', '{{count}} action'],
  'repaired.actions_other': ['{{count}} actions', '{{count}} actions'],
  'repaired.reports_one': ['{{count}} compte-rendu', '{{count}} report'],
  'repaired.reports_other': ['{{count}} comptes-rendus', '{{count}} reports'],
  'repaired.pieces_one': ['{{count}} pièce', '{{count}} document'],
  'repaired.pieces_other': ['{{count}} pièces', '{{count}} documents'],
  'repaired.worksheets_one': ['{{count}} feuille', '{{count}} worksheet'],
  'repaired.worksheets_other': ['{{count}} feuilles', '{{count}} worksheets'],
  'repaired.others_one': ['{{count}} ligne du journal', '{{count}} line of the journal'],
  'repaired.others_other': ['{{count}} lignes du journal', '{{count}} lines of the journal'],
  'repaired.document': ['le compte-rendu en préparation', 'the report in preparation'],
  'repaired.everything': ['tout, sauf son dossier sur le disque', 'everything but its folder on disk'],
  'repaired.entry': [
    'le lien avec son dossier — « Reconnecter le dossier déplacé » dans les Réglages le rétablit',
    'the link to its folder — “Reconnect a moved folder” in Settings restores it',
  ],
  'repaired.settings': ['les réglages et les modèles connectés', 'the settings and the connected models'],
  'repaired.secrets': [
    'les clés des modèles ou la connexion à Microsoft 365',
    'the keys of models or the sign-in to Microsoft 365',
  ],
  'repaired.issues': [
    'une partie de ce qui était noté des comptes-rendus diffusés',
    'part of what was noted about issued reports',
  ],
  'repaired.unnamedRest': [
    'peut-être d’autres éléments : la liste de ce que contenait la base est illisible',
    'perhaps more: the list of what the base held cannot be read',
  ],
  'repaired.folder': [
    'Les pièces qui viennent d’un fichier reprennent leur place à l’ouverture du chantier : son dossier est relu.',
    'Documents that come from a file take their place again when the site opens: its folder is read anew.',
  ],
  'repaired.copy': ['La copie complète reste ici : {{archive}}', 'The whole copy stays here: {{archive}}'],
})
