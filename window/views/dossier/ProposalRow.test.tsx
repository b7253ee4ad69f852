import { act } from 'react'
import { expect, test } from 'vitest'
import { anAction, aPiece, aStakeholder } from '../../../core/worksheets/testSite.ts'
import { seed } from '../../store/initialState.ts'
import { getState, replaceState, set, useDesk } from '../../store/state.ts'
import { ask, writeAnew } from '../../store/worksheets/askQuestion.ts'
import { render } from '../../testing/render.tsx'
import { ProposalRow } from './ProposalRow.tsx'

const FIRMS = ['Rozec', 'Gadal', 'Sorel']

function Rows() {
  const worksheet = useDesk((state) => state.worksheets[0]!)
  return worksheet.proposals.map((proposal) => <ProposalRow key={proposal.id} {...{ worksheet, proposal }} />)
}

function open() {
  replaceState({
    ...seed(),
    stakeholders: FIRMS.map((company) =>
      aStakeholder('TCE', { id: company, company, contact: company, email: company === 'Rozec' ? '' : 'a@b.example' }),
    ),
    actions: FIRMS.map((owner, i) => anAction(`A-00${i}`, { owner, stakeholderId: owner, deadline: '2026-07-01' })),
    pieces: [aPiece('EM-1', { kind: 'email', author: 'Léa Roux <lea@rozec.example>' })],
    reports: [],
  })
  ask('Relances', 'question', 'reminders')
  const { host } = render(<Rows />)
  const buttons = () => [...host.querySelectorAll('button')]
  const nameOf = (button: HTMLElement) => button.getAttribute('aria-label') ?? button.textContent
  const names = buttons().map(nameOf)
  const press = (name: string) =>
    act(async () => {
      const button = buttons().find((one) => nameOf(one) === name)!
      button.focus()
      button.click()
    })
  return { host, names, press }
}

test('each button of a letter is called after it', () => {
  const { names } = open()
  expect(new Set(names).size).toBe(names.length)
  expect(names).toEqual(expect.arrayContaining(['Envoyer — Relance Gadal, A-001', 'Ignorer — Relance Sorel, A-002']))
})

test('the keyboard goes on at what took the place of a button', async () => {
  const { host, press } = open()
  const rows = host.querySelectorAll('.proposal')
  await press('Prendre lea@rozec.example pour Rozec')
  expect(rows[0]!.contains(document.activeElement)).toBe(true)
  expect(document.activeElement?.textContent).toContain('à lea@rozec.example')
  await press('Ignorer — Relance Gadal, A-001')
  expect(document.activeElement).toBe(rows[1])
  const told = rows[1]!.getAttribute('aria-describedby')!
  expect(document.getElementById(told)?.textContent).toBe('Ignorée')
  await press('Envoyer — Relance Sorel, A-002')
  expect(document.activeElement).toBe(rows[2])
})

test('each firm gets the letter of now where a worksheet has been written anew under its rows', async () => {
  const { press } = open()
  await act(async () => {
    set((state) => void (state.actions = state.actions.slice(1)))
    writeAnew(getState().worksheets[0]!)
  })
  await press('Envoyer — Relance Gadal, A-001')
  const [letter] = getState().worksheets[0]!.proposals
  expect(letter).toMatchObject({ company: 'Gadal', status: 'sent', body: expect.stringMatching(/^Bonjour Gadal,/) })
})
