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
