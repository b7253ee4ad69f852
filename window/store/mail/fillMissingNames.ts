import type { Settings } from '../../../core/settings.ts'
import { WORDING } from '../../../core/wording/wording.ts'
import { DEFAULT_COORDINATOR_NAME, DEFAULT_FIRM_NAME, definedName } from '../firmAndCoordinator.ts'
import { inEitherLanguage } from '../inEitherLanguage.ts'

/**
 * A letter that was drafted before the user gave their names, with the names of now in the place of the placeholders. One
 * that is still missing leaves no line.
 */
export function signed(body: string, { coordinatorName, firmName }: Settings): string {
  const coordinator = definedName(coordinatorName, DEFAULT_COORDINATOR_NAME)
  const firm = definedName(firmName, DEFAULT_FIRM_NAME)
  const names = new Map([
    ...[
      ...Object.values(WORDING).map(({ reminder }) => reminder.coordinatorFallback),
      ...inEitherLanguage('store.defaultCoordinatorName'),
    ].map((placeholder) => [placeholder, coordinator] as const),
    ...inEitherLanguage('store.defaultFirmName').map((placeholder) => [placeholder, firm] as const),
  ])
  return body
    .split('\n')
    .flatMap((line) => {
      const name = names.get(line.trim())
      return name === undefined ? line : name || []
    })
    .join('\n')
}
