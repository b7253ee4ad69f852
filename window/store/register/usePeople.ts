import { type PeopleContext, samePeople } from '../../../core/register/sitePeople.ts'
import { type DeskState, useDesk } from '../state.ts'

export type People = Pick<DeskState, 'site' | 'firm' | 'stakeholders' | 'actions' | 'pieces'>

/** What tells who a site's people are. */
export function peopleIn({ site, firm, stakeholders, actions, pieces }: People) {
  return { site, firm, stakeholders, register: actions, pieces }
}

let last: { of: People; people: PeopleContext } | undefined

/** That of the open site, for all who ask; another one only when people or pieces change. */
export function usePeople(): PeopleContext {
  return useDesk((state) => {
    if (last?.of !== state) last = { of: state, people: samePeople(peopleIn(state)) }
    return last.people
  })
}
