import { texts } from './pair.ts'

// The window's bars, as `shell.…`: the left one, the title bar and the status bar. Each text in French, then in
// English.
export const windowBars = texts({
  'rail.nav': ['Navigation', 'Navigation'],
  'rail.dossier': ['Dossier', 'Dossier'],
  'rail.register': ['Registre', 'Register'],
  'rail.reports': ['CR', 'Reports'],
  'rail.inbox': ['Boîte', 'Inbox'],
  'rail.journal': ['Journal', 'Journal'],
  'rail.siteDemo': ['{{name}} — chantier de démonstration', '{{name}} — demo site'],
  'rail.openSite': ['Ouvrir un dossier de chantier', 'Open a site folder'],
  'rail.openSiteTitle': ['Ouvrir un dossier de chantier (⌘O)', 'Open a site folder (⌘O)'],
  'rail.settings': ['Réglages', 'Settings'],
  'rail.settingsTitle': ['Réglages (⌘,)', 'Settings (⌘,)'],

  'status.model': ['Modèle · {{name}}', 'Model · {{name}}'],
  'status.modelNone': ['Sans modèle — première version des feuilles', 'No model — first version of the worksheets'],
  'status.modelTitle': [
    'Le modèle est appelé depuis ce poste, avec votre clé.',
    'The model is called from this machine, with your key.',
  ],
  'status.folder': ['Dossier · {{path}} · surveillé', 'Folder · {{path}} · watched'],
  'status.folderLocal': ['Dossier local · {{path}} · surveillé', 'Local folder · {{path}} · watched'],
  'status.folderUnwatched': ['Dossier · {{path}} · non surveillé', 'Folder · {{path}} · not watched'],
  'status.folderLocalUnwatched': ['Dossier local · {{path}} · non surveillé', 'Local folder · {{path}} · not watched'],
  'status.indexing': ['Indexation {{rank}}/{{total}}', 'Indexing {{rank}}/{{total}}'],
  'status.piece_one': ['{{count}} pièce au dossier', '{{count}} document in the dossier'],
  'status.piece_other': ['{{count}} pièces au dossier', '{{count}} documents in the dossier'],
  'status.openFolderTitle': ['Ouvrir le dossier — {{path}}', 'Open the folder — {{path}}'],
  'status.noFolderTitle': ['Aucun dossier surveillé', 'No folder watched'],
  'status.demoSite': ['Chantier de démonstration', 'Demo site'],
  'status.folderUnlinked': ['Dossier · non lié', 'Folder · not linked'],
  'status.folderBrowser': ['Dossier · (navigateur)', 'Folder · (browser)'],
  'status.privacyLocal': [
    'Modèle sur ce poste — rien ne part sans votre clic',
    'Model on this machine — nothing leaves without your click',
  ],
  'status.privacyModel': [
    'Les pièces ne partent qu’au modèle choisi — rien d’autre sans votre clic',
    'Documents only go to the model you chose — nothing else without your click',
  ],
  'status.privacyNone': ['Rien ne part de ce poste, hors mises à jour', 'Nothing leaves this machine, updates aside'],
  'status.privacyMail': [
    'Rien ne part de ce poste, hors emails et mises à jour',
    'Nothing leaves this machine, emails and updates aside',
  ],
  'status.privacyLocalMeasures': [
    'Modèle sur ce poste — seules les mesures acceptées partent sans votre clic',
    'Model on this machine — only the measures you agreed to leave without your click',
  ],
  'status.privacyModelMeasures': [
    'Les pièces ne partent qu’au modèle choisi — les mesures acceptées, à l’éditeur',
    'Documents only go to the model you chose — the measures you agreed to, to the maker',
  ],
  'status.privacyNoneMeasures': [
    'Seules les mesures acceptées partent de ce poste, hors mises à jour',
    'Only the measures you agreed to leave this machine, updates aside',
  ],
  'status.privacyMailMeasures': [
    'Seules les mesures acceptées partent de ce poste, hors emails et mises à jour',
    'Only the measures you agreed to leave this machine, emails and updates aside',
  ],
  'status.changing': ['Chantier en cours de modification', 'Site being changed'],
  'status.frozen': ['Chantier en lecture seule', 'Site read-only'],
  'status.frozenTitle': [
    'Ce chantier a été enregistré par une autre version de Quillbeam. Rien n’y est modifié.',
    'This site was saved by another version of Quillbeam. Nothing in it is changed.',
  ],

  'view.dossier': ['Dossier', 'Dossier'],
  'view.register': ['Registre', 'Register'],
  'view.reports': ['Comptes-rendus', 'Reports'],
  'view.inbox': ['Boîte du chantier', 'Site inbox'],
  'view.journal': ['Journal', 'Journal'],
  'view.settings': ['Réglages', 'Settings'],

  'titlebar.modelNone': ['Sans modèle', 'No model'],
  'titlebar.modelNoneTitle': [
    'Aucun modèle — la première version des feuilles seulement (Réglages › Modèle)',
    'No model — first version of the worksheets only (Settings › Model)',
  ],
  'titlebar.modelUntested': ['{{name}} · non testé', '{{name}} · untested'],
  'titlebar.modelUntestedTitle': [
    'Configuré, pas encore appelé — Réglages › Modèle › Tester',
    'Configured, not called yet — Settings › Model › Test',
  ],
  'titlebar.modelReachableTitle': ['Joignable — dernier appel {{when}}', 'Reachable — last call {{when}}'],
  'titlebar.modelFailed': ['{{name}} · en échec', '{{name}} · failing'],
  'titlebar.modelFailedTitle': ['Dernier appel échoué {{when}}', 'Last call failed {{when}}'],
  'titlebar.modelFailedReasonTitle': [
    'Dernier appel échoué {{when}} — {{reason}}',
    'Last call failed {{when}} — {{reason}}',
  ],
  'titlebar.search': ['Rechercher', 'Search'],
  'titlebar.searchTitle': ['Rechercher (⌘K)', 'Search (⌘K)'],
  'titlebar.chipTitle': ['{{title}} — ouvre les Réglages', '{{title}} — opens Settings'],
})

// `tutorial.…`: the tutorial's button in the left bar, which is also the menu's entry. The tutorial quotes it.
export const tutorialButton = texts({
  help: ['Prise en main', 'Getting started'],
})
