import { useMemo } from 'react'
import type { PeopleContext } from '../../../core/register/firmInCharge.ts'
import { type DeskState, useDemo } from '../state.ts'

export type People = Pick<DeskState, 'site' | 'firm' | 'stakeholders' | 'actions' | 'pieces'>

/** What tells who a site's people are. */
export function peopleIn({ site, firm, stakeholders, actions, pieces }: People): PeopleContext {
  return { site, firm, stakeholders, register: actions, pieces }
}

/** That of the open site; another one only when something changed that tells it. */
export function usePeople(): PeopleContext {
  const site = useDemo((state) => state.site)
  const firm = useDemo((state) => state.firm)
  const stakeholders = useDemo((state) => state.stakeholders)
  const actions = useDemo((state) => state.actions)
  const pieces = useDemo((state) => state.pieces)
  return useMemo(
    () => peopleIn({ site, firm, stakeholders, actions, pieces }),
    [site, firm, stakeholders, actions, pieces],
  )
}
