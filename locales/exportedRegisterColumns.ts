import { texts } from './pair.ts'

// The workbook that the register is exported to, as `main.…`: its file, its sheet and its columns. Each text in French,
// then in English.
export const exportedRegisterColumns = texts({
  'dialog.exportRegisterTitle': ['Exporter le registre', 'Export the register'],
  'dialog.exportRegisterFile': ['Registre {{name}}.xlsx', 'Register {{name}}.xlsx'],
  'dialog.excelFilter': ['Classeur Excel', 'Excel workbook'],

  'export.sheet': ['Registre', 'Register'],
  'export.ref': ['N°', 'No.'],
  'export.description': ['Action', 'Action'],
  'export.trade': ['Lot', 'Trade'],
  'export.owner': ['Entreprise', 'Contractor'],
  'export.deadline': ['Échéance', 'Deadline'],
  'export.status': ['Statut', 'Status'],
  'export.openedInReport': ['Ouverte au CR', 'Opened in report'],
  'export.postponements': ['Reports', 'Postponed'],
})
