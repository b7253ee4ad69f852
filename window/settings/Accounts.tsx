/*
 * Connects and disconnects the Microsoft 365 mailbox. The account and whether its sign-in has
 * ended come from the desk state; only the wait during connecting is kept here.
 */
import { useState } from 'react'
import { Button } from '../look/Button.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { connectMicrosoftAccount, disconnectMicrosoftAccount, isSignInWanted } from '../store/mail/microsoftAccount.ts'
import { useDesk } from '../store/state.ts'
import { Section, Setting } from './Section.tsx'

/** The mailbox that the sites' mail comes from and leaves by. */
export function AccountsSection() {
  const t = useText()
  const account = useDesk((state) => state.microsoftAccount)
  // An account can still be listed after its sign-in has ended. The sign-in button then appears
  // beside the one that disconnects.
  const hasEnded = useDesk(isSignInWanted)
  const [connecting, setConnecting] = useState(false)

  async function connect(): Promise<void> {
    // Disables the button until the sign-in settles, so that a second one cannot be started
    // meanwhile.
    setConnecting(true)
    await connectMicrosoftAccount()
    setConnecting(false)
  }

  // Built once because both branches below use it, with the same waiting state.
  const signIn = (
    <Button kind="main" disabled={connecting} onClick={() => void connect()}>
      {t(connecting ? 'settings.accounts.connecting' : 'settings.accounts.connect')}
    </Button>
  )
  return (
    <Section id="settings-accounts" title={t('settings.accounts.title')} tagline={t('settings.accounts.tagline')}>
      {account ? (
        <Setting line={`Microsoft 365 — ${account.name} · ${account.email}`} hint={t('settings.accounts.connected')}>
          {hasEnded && signIn}
          <Button onClick={() => void disconnectMicrosoftAccount()}>{t('settings.accounts.disconnect')}</Button>
        </Setting>
      ) : (
        <Setting line="Microsoft 365" hint={t('settings.accounts.hint')}>
          {signIn}
        </Setting>
      )}
    </Section>
  )
}
