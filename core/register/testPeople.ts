// The firms of a site, and who has written to it, for the tests of this folder.

import type { Piece, Stakeholder } from '../siteRecords.ts'
import { aPiece, aSite, aStakeholder, anAction } from '../worksheets/testSite.ts'
import type { PeopleContext } from './sitePeople.ts'

/** A firm out of a workbook: its name is all that is known, and it owns actions. */
export function fromWorkbook(tradeCode: string, company: string): Stakeholder {
  const { receives: _, ...firm } = aStakeholder(tradeCode, { id: company, company, contact: company, email: '' })
  return firm
}

const owns = ({ id }: Pick<Stakeholder, 'id'>) => anAction(`A-${id}`, { stakeholderId: id })

function mails(...authors: string[]): Piece[] {
  return authors.map((author, at) =>
    aPiece(`EM-${at}`, { kind: 'email', author, title: `Mail ${at}`, date: `2026-07-0${9 - at}` }),
  )
}

export function site(firms: Stakeholder[], authors: string[] = [], parts: Partial<Pick<PeopleContext, 'firm'>> = {}) {
  const made = aSite()
  const sheet = { ...made.site, client: 'Ville de Sarzac', clientEmail: 'mairie@sarzac.example' }
  return { ...made, site: sheet, stakeholders: firms, register: firms.map(owns), pieces: mails(...authors), ...parts }
}

/** Two called Paul Petit, and a painter who is called like somebody else’s man. */
export const known = [
  aStakeholder('GO', { id: 'rozec', company: 'Rozec Gros Œuvre', contact: 'Loïc Martin', email: 'loic@rozec.example' }),
  aStakeholder('GO', { id: 'fondations', company: 'Fondations de l’Ouest', contact: 'Paul Petit', email: '' }),
  aStakeholder('CVC', { id: 'aven', company: 'Thermique de l’Aven', contact: 'Paul Petit', email: '' }),
  aStakeholder('PEI', { id: 'painter', company: 'Loïc Martin', contact: '', email: 'l.martin@courriel.example' }),
  fromWorkbook('MIN', 'Menuiserie Le Goff'),
]

/** A stranger, one man each of Rozec’s, Le Goff’s and the client’s, and a neighbour of the painter’s. */
export const wrote = [
  'Didier Leroy <didier@promo-outillage.example>',
  'Thibault Kerbrat <t.kerbrat@rozec.example>',
  'Yann Le Goff <yann@legoff.example>',
  'Rose Hamon <r.hamon@sarzac.example>',
  'Karim Azzouz <karim@courriel.example>',
]
