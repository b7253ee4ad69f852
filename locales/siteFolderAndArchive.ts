import { texts } from './pair.ts'

// Archiving a site, and finding its folder again once it was moved, as `lifecycle.…`. Each text in French, then in
// English.
export const archiveAndReconnect = texts({
  archive: ['Archiver', 'Archive'],
  archiveConfirm: [
    'Le chantier restera consultable ; les traitements et modifications seront arrêtés.',
    'The project will remain readable; processing and edits will stop.',
  ],
  confirmArchive: ['Confirmer l’archivage', 'Confirm archive'],
  activate: ['Réactiver', 'Reactivate'],
  archiveDetail: [
    'Archive en lecture seule. Les données ci-dessous sont celles conservées lors de l’archivage ; les fichiers externes peuvent avoir changé.',
    'Read-only archive. These are the data saved when archived; external files may have changed.',
  ],
  archiveShort: ['Archive — lecture seule', 'Archive — read only'],
  archiveFolder: ['Archive · {{path}}', 'Archive · {{path}}'],
  reconnect: ['Reconnecter le dossier déplacé', 'Reconnect a moved folder'],
  reconnectConfirm: [
    'Relier le chantier à ce dossier ?\n\nAncien : {{from}}\nNouveau : {{to}}\n\nLes chemins enregistrés seront mis à jour. Vérifiez que ce dossier contient bien le même chantier.',
    'Reconnect this project to this folder?\n\nPrevious: {{from}}\nNew: {{to}}\n\nSaved paths will be updated. Check that this folder contains the same project.',
  ],
  export: ['Exporter les données conservées (JSON)', 'Export saved data (JSON)'],
  exportRegister: ['Exporter le registre (Excel)', 'Export register (Excel)'],
  exportReport: ['Copier le PDF existant', 'Copy existing PDF'],
  exported: ['Archive exportée', 'Archive exported'],
  exportFailed: [
    'Export impossible : vérifiez que le fichier source existe et choisissez une destination en dehors des dossiers de chantier.',
    'Export failed: check that the source file exists and choose a destination outside the project folders.',
  ],
  failed: ['Action indisponible', 'Action unavailable'],
  'errors.busy': [
    'Terminez les opérations en cours puis réessayez.',
    'Finish the operations in progress, then try again.',
  ],
  'errors.conflict': [
    'Ce dossier appartient déjà à un autre chantier.',
    'This folder already belongs to another project.',
  ],
  'errors.unsupported': [
    'Droits ou données incompatibles. Aucune modification effectuée.',
    'Incompatible rights or data. Nothing was changed.',
  ],
  'errors.unavailable': [
    'Dossier inaccessible ou opération impossible. Vérifiez son emplacement et vos droits d’accès.',
    'Folder unavailable or operation failed. Check its location and your access permissions.',
  ],
})

// `store.…`: why a site can only be read.
export const readOnlySite = texts({
  'frozen.title': ['Chantier en lecture seule', 'Site read-only'],
  'frozen.newer': [
    'Ce chantier a été enregistré par une version plus récente de Quillbeam. Rien n’y est modifié : mettez Quillbeam à jour pour le retrouver.',
    'This site was saved by a newer version of Quillbeam. Nothing in it is changed: update Quillbeam to find it again.',
  ],
  'frozen.older': [
    'Ce chantier a été enregistré par une version plus ancienne de Quillbeam, que celle-ci ne sait pas lire. Rien n’y est modifié — signalez-le depuis Réglages › Retours.',
    'This site was saved by an older version of Quillbeam, which this one cannot read. Nothing in it is changed — report it from Settings › Feedback.',
  ],
  'frozen.archived': [
    'Archive en lecture seule. Les données ci-dessous sont celles conservées lors de l’archivage ; les fichiers externes peuvent avoir changé.',
    'Read-only archive. These are the data saved when archived; external files may have changed.',
  ],

  'frozen.changing': [
    'Une opération est en cours sur ce chantier. Vous pourrez le modifier dès qu’elle sera finie.',
    'An operation on this site is under way. You can edit it as soon as it has ended.',
  ],
})

// `main.…`: the dialogs that ask for a folder.
export const folderDialogs = texts({
  'dialog.siteFolderTitle': ['Dossier du chantier', 'Site folder'],
  'dialog.siteFolderMessage': [
    'Choisissez le dossier où vivent les pièces du chantier (CR, plans, plannings, emails…).',
    'Choose the folder where the site’s documents live (reports, drawings, schedules, emails…).',
  ],
  'dialog.localFolderTitle': ['Dossier local du chantier', 'Local site folder'],
})

// `shell.…`: the question before a site starts again from its folder.
export const rereading = texts({
  'reset.confirm': [
    'Relire « {{name}} » depuis son dossier ?\n\nLes feuilles, les actions ouvertes à la main, les reports, les adresses des intervenants et la fiche seront effacés. Le dossier sur le disque n’est pas touché.',
    'Re-read “{{name}}” from its folder?\n\nWorksheets, actions opened by hand, postponements, stakeholder addresses and the site sheet will be erased. The folder on disk is not touched.',
  ],
  'reset.yes': ['Relire le dossier', 'Re-read the folder'],
})
