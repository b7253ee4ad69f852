// What stands for an action's owner when nobody is named, and above the actions of a workbook.

/** Headings that earlier versions put above a workbook register's summary. */
export const FORMER_WORKBOOK_HEADINGS: string[] = []

export const REGISTER_FR = {
  /** Opens all that the dossier says of a workbook register, which is known by it. */
  workbookHeading: 'Registre d’actions —',
  unassignedOwner: 'À affecter',
}

export const REGISTER_EN: typeof REGISTER_FR = {
  workbookHeading: 'Action register —',
  unassignedOwner: 'Unassigned',
}
