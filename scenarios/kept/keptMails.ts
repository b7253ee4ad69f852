import { dayIn, FIRMS, type KeptFile, writtenIn } from './keptFirms.ts'

const { joiner, power, shell } = FIRMS
const COORDINATOR = { contact: 'Claire Morvan', email: 'claire@morvan-opc.example' }
const NOTICE = `Ce message et ses pièces jointes sont confidentiels et établis à l'intention exclusive
de leurs destinataires. Toute diffusion non autorisée est interdite.`

export function keptMails(): KeptFile[] {
  const promise = `Bonjour Madame Morvan,

Pour l'action A-002, nous vous confirmons la livraison des menuiseries du
préau le ${writtenIn(-4)}, sans faute.

Cordialement,
Yann Le Goff`
  const withdrawal = `Bonjour,

Notre verrier nous fait défaut. Les châssis ne pourront être livrés que le
${writtenIn(12)}, pose dans la foulée.

Cordialement,
Yann Le Goff
${NOTICE}

${quoted(promise, joiner, -12)}`
  const lamps = `<html><body><p>Bonjour,</p><p>Les fiches sont à la signature chez notre fournisseur, je vous
les envoie dès réception</p><p>Cdlt</p><p>Thomas Riou</p><p>${NOTICE}</p>
<div><p><b>De :</b> Claire Morvan<br><b>Envoyé :</b> ${writtenIn(-8)}<br><b>Objet :</b> Luminaires</p></div>
<p>Sans les fiches techniques des luminaires (A-004) sous 48 h, j'appliquerai les pénalités.</p></body></html>`
  const offer = { contact: 'Promo Outillage', email: 'offres@promo-outillage.example' }
  const scanner = { contact: 'Copieur base vie', email: 'scan@morvan-opc.example' }
  return [
    mail('Promo', 40, offer, '-30 % sur les clôtures de chantier', 'Profitez de nos offres avant la fin du mois !'),
    mail('Le Goff 1', 12, joiner, 'Livraison des menuiseries du préau', promise),
    mail('Le Goff 2', 5, joiner, 'RE: Livraison des menuiseries du préau', withdrawal),
    mail(
      'Le Goff 3',
      4,
      COORDINATOR,
      'RE: Livraison des menuiseries du préau',
      `Bien noté.\n\n${quoted(withdrawal, joiner, -5)}`,
    ),
    mail('Luminaires', 7, power, 'RE: Luminaires', lamps),
    mail(
      'Grue',
      1,
      shell,
      'Démontage de la grue',
      `Le gros œuvre libère la grue le ${writtenIn(9)}.`,
      `${dayIn(-1)}T00:30`,
    ),
    mail('Scan', 30, scanner, 'Document numérisé', 'Veuillez trouver le document numérisé.', '3609-01-01T08:00'),
    mail('Benne', 3, shell, 'Rotation des bennes', `Bonjour,\nLa benne sera changée jeudi.\n\n-- \n${shell.company}`),
  ]
}

type Sender = { contact: string; email: string }

function quoted(text: string, { contact, email }: Sender, day: number): string {
  return `Le ${writtenIn(day)} à 09:15, ${contact} <${email}> a\nécrit :\n${text.replace(/^/gm, '> ')}`
}

function mail(
  name: string,
  age: number,
  from: Sender,
  subject: string,
  body: string,
  sent = `${dayIn(-age)}T09:15`,
): KeptFile {
  const head = [
    `From: ${from.contact} <${from.email}>`,
    `Subject: =?utf-8?B?${Buffer.from(subject).toString('base64')}?=`,
    `Date: ${new Date(sent).toUTCString()}`,
    `Content-Type: text/${body.startsWith('<html') ? 'html' : 'plain'}; charset=utf-8`,
  ]
  return { name: `06 Courriels/${name}.eml`, age, content: `${head.join('\n')}\n\n${body}\n`.replaceAll('\n', '\r\n') }
}
