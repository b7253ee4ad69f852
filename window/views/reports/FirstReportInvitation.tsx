/*
 * Draws a panel that invites the user to write to the feedback address, and tells the store once
 * the invitation is answered. The refusal answers it at once, while the main button does so only
 * after a mail has been opened. The panel keeps no state of its own: whoever renders it decides
 * how long it stays.
 */
import { FEEDBACK_ADDRESS } from '../../../core/makerAddresses.ts'
import { Button } from '../../look/Button.tsx'
import { typeset } from '../../look/typeset.tsx'
import { bridge } from '../../store/bridge.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { answerFirstIssuedInvitation } from '../../store/settings/firstStepsState.ts'
import { useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'

const ADDRESS = { address: FEEDBACK_ADDRESS }

/** Asks once, after the first report issued on this machine, for a talk about how it went. */
export function FirstReportInvitation() {
  const t = useText()
  const siteId = useDesk((state) => state.site.id)

  async function write(): Promise<void> {
    const mail = { to: FEEDBACK_ADDRESS, subject: t('report.invite.subject'), body: t('report.invite.bodyMail') }
    // A rejected call counts as a mail that did not open, so it takes the same way below as a
    // plain false.
    const opened = await bridge()
      .composeMail(siteId, mail)
      .catch(() => false)
    // Without an opened mail the invitation stays unanswered, so the user can try again. The
    // notice is given the address for writing by hand.
    if (opened) answerFirstIssuedInvitation()
    else toast(t('report.invite.mailFailed'), t('report.invite.mailFailedDetail', ADDRESS))
  }

  return (
    <section className="panel" aria-label={t('report.invite.title')}>
      <p className="over-title">{t('report.invite.eyebrow')}</p>
      <h2 className="section-title">{typeset(t('report.invite.title'))}</h2>
      <p className="panel-text">{typeset(t('report.invite.body'))}</p>
      <div className="panel-buttons">
        <Button kind="main" onClick={() => void write()}>
          {t('report.invite.cta')}
        </Button>
        <Button onClick={answerFirstIssuedInvitation}>{t('report.invite.no')}</Button>
      </div>
      <p className="smallest">{typeset(t('report.invite.hint', ADDRESS))}</p>
    </section>
  )
}
