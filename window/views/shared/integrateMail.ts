/*
 * Asks the store to integrate one mail and turns the outcome into a notice: the references
 * written, nothing to do, or a refusal. A frozen desk stops it beforehand.
 */
import { failureText } from '../../store/bridge.ts'
import { integrateEmail } from '../../store/demo/integrateDemoMail.ts'
import { t } from '../../store/interfaceLanguage.ts'
import { tellFrozen } from '../../store/opening/loadSite.ts'
import { getState } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'

/** Writes what a mail commits to into the register, and tells what came of it. */
export function integrate(emailId: string): void {
  if (getState().frozen) return tellFrozen()
  try {
    const refs = integrateEmail(emailId)
    if (refs.length > 0) toast(t('inbox.integrated'), refs.join(', '), 'ok')
    else toast(t('dossier.piece.nothingToIntegrate'), t('dossier.piece.alreadyHandled'))
  } catch (error) {
    // The part after the first colon is the refused reference; a failure without one is rethrown.
    const [, ref] = failureText(error).split(':')
    if (!ref) throw error
    toast(t('register.refused.title'), t('register.refused.notOpen', { ref }))
  }
}
