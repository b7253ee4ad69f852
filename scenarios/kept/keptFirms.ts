import { addDaysIso, formatDateShort, localDay } from '../../core/dates.ts'

export interface KeptFile {
  name: string
  /** Days since it was saved. */
  age: number
  content: string | Uint8Array
}

export const FIRMS = {
  shell: { company: 'Kerbrat Gros Œuvre', contact: 'Erwan Kerbrat', email: 'e.kerbrat@kerbrat-go.example' },
  roof: { company: 'Étanchéité Armoricaine', contact: 'Sonia Belkacem', email: 's.belkacem@etanch-armor.example' },
  joiner: { company: 'Menuiserie Le Goff', contact: 'Yann Le Goff', email: 'yann@legoff.example' },
  power: { company: 'Élec’Ouest', contact: 'Thomas Riou', email: 't.riou@elec-ouest.example' },
  heating: { company: 'Thermibat', contact: 'Inès Carré', email: 'ines.carre@thermibat.example' },
}

/** So many days from today. */
export function dayIn(days: number): string {
  return addDaysIso(localDay(new Date()), days)
}

/** That day as people write it. */
export function writtenIn(days: number): string {
  return formatDateShort(dayIn(days), 'fr')
}
