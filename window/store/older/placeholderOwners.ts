import { wordingFor } from '../../../core/wording/wording.ts'
import { documentLanguage } from '../interfaceLanguage.ts'
import type { DeskState } from '../state.ts'
import { inEitherLanguage } from '../inEitherLanguage.ts'

/** Earlier versions gave work to "Your name (Settings)" while the coordinator had not given theirs. */
export function nameNobody(state: DeskState): void {
  const placeholders = inEitherLanguage('store.defaultCoordinatorName')
  if (!state.actions.some(({ owner }) => placeholders.includes(owner))) return
  const owner = state.firm.members[0]?.name || wordingFor(documentLanguage(state.settings)).register.unassignedOwner
  state.stakeholders = state.stakeholders.filter(({ company }) => !placeholders.includes(company))
  state.actions = state.actions.map((action) => {
    if (!placeholders.includes(action.owner)) return action
    const { stakeholderId: _, ...theirs } = action
    return { ...theirs, owner }
  })
}
