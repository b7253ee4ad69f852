import { PDFDocument } from '@pdfme/pdf-lib'
import { wordDocument } from '../../indexer/testing/troublesomeFiles.ts'
import { type KeptFile, writtenIn } from './keptFirms.ts'

export async function keptDocuments(): Promise<KeptFile[]> {
  return [
    { name: '04 Réunions/CR 11.pdf', age: 17, content: await pdf(report(11, -17, 'Châssis en fabrication')) },
    { name: '04 Réunions/CR 12.pdf', age: 10, content: await pdf(report(12, -10, 'Vitrages non reçus')) },
    { name: '05 Visites/Visite de chantier.docx', age: 2, content: visit() },
    { name: '01 Marchés/CCAP.pdf', age: 120, content: await pdf(CLAUSES) },
    { name: 'notes à trier.txt', age: 6, content: NOTES },
  ]
}

function report(number: number, day: number, joinery: string): string {
  return `COMPTE RENDU DE CHANTIER N° ${number}
Réunion du ${writtenIn(day)}
Présents : Kerbrat, Le Goff, Thermibat - Absent : Élec'Ouest
1. Avancement
Le gros œuvre du bâtiment B est achevé et la grue sera démontée dès que le
préau sera couvert. La mise hors d'air reste suspendue à la livraison des
menuiseries extérieures.
2. Actions
A-002 Menuiseries du préau Le Goff ${joinery}
A-003 Relevé de la terrasse nord Étanchéité Armoricaine À reprendre
A-004 Fiches des luminaires Élec'Ouest Rappel
Prochaine réunion le ${writtenIn(day + 7)} à 14h, en mairie`
}

const CLAUSES = `CAHIER DES CLAUSES ADMINISTRATIVES PARTICULIÈRES
Article 4.1 - Pénalités de retard : le titulaire subit une pénalité de 150 euros par
jour calendaire de retard sur le calendrier détaillé d'exécution.
Article 4.2 - Absence aux réunions de chantier : 75 euros par absence.`

const NOTES = `tél mairie : clôture ouverte côté rue des Écoles, des parents se plaignent
- A-007 voir qui la remet
- penser aux clés du local TGBT
- Thermibat : essais de chauffage pas avant la mise en eau`

function visit(): Uint8Array {
  const paragraph = (text: string) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`
  const row = (cells: string[]) => `<w:tr>${cells.map((cell) => `<w:tc>${paragraph(cell)}</w:tc>`).join('')}</w:tr>`
  const rows = [
    ['Réf.', 'Lieu', 'Constat'],
    ['A-003', 'Terrasse nord', 'relevé toujours décollé sur 3 m'],
    ['A-006', 'Chaufferie', 'réseaux en eau, essais à programmer'],
  ]
  return wordDocument(`${paragraph(`Visite du ${writtenIn(-2)}`)}<w:tbl>${rows.map(row).join('')}</w:tbl>`)
}

async function pdf(text: string): Promise<Uint8Array> {
  const document = await PDFDocument.create()
  document.addPage().drawText(text, { x: 50, y: 780, size: 11, lineHeight: 15 })
  return document.save()
}
