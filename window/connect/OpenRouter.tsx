/*
 * Offers the sign-in to the router and carries it out. The band opens the disclosure, which states
 * the conditions and starts the sign-in through the bridge. A good reply is taken over first and
 * then handed to the parent; a bad one leaves a code from which the failure text is chosen.
 * Leaving the screen cancels the sign-in, yet a reply may still arrive afterwards, so moving on
 * depends on the screen still being shown.
 */
import { useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { TestedConnection } from '../../bridge/bridgeRecords.ts'
import { classifyGuideError, FALLBACK } from '../../core/guides/connectionErrors.ts'
import { pageFor, ROUTER_PAGES } from '../../core/guides/guides.ts'
import { Button } from '../look/Button.tsx'
import { Working } from '../look/Dot.tsx'
import { Outside } from '../look/Outside.tsx'
import { SectionHead } from '../look/Page.tsx'
import { Prose, typeset } from '../look/typeset.tsx'
import { plainSentence } from '../store/explainFailure.ts'
import { useText } from '../store/interfaceLanguage.ts'
import { ConnectFailure } from './ConnectFailure.tsx'
import { takeOver } from './proposeConnection.ts'
import { guideFailureText, useGuideText } from './guideText.ts'
import { Block } from './Block.tsx'
import { useShown } from './useShown.ts'
import { WhatWouldBeSent } from './WhatWouldBeSent.tsx'

/**
 * Codes that have their own sentence. Each one completes a text key under
 * "connect.openrouter.refusal", so a new code needs its text as well.
 */
const REFUSALS = [
  'annule',
  'etat_inattendu',
  'delai_depasse',
  'sans_code',
  'echange_refuse',
  'echange_incertain',
  'traitement_local_uniquement',
] as const

export function OpenRouterBand({ onOpen }: { onOpen: () => void }) {
  const t = useText()
  return (
    <div className="connect-way band">
      <h3>{t('connect.openrouter.band')}</h3>
      <p>{typeset(t('connect.openrouter.summary'))}</p>
      <Button kind="main" onClick={onOpen}>
        {t('connect.openrouter.action')}
      </Button>
    </div>
  )
}

interface DisclosureProps {
  api: Bridge
  /**
   * Called once the connection has been taken over, and only while the screen is shown.
   */
  onConnected: (connection: TestedConnection) => void
  onBack: () => void
}

/** Says what signing in to the router commits the practice to, then runs the sign-in in the user's browser. */
export function OpenRouterDisclosure({ api, onConnected, onBack }: DisclosureProps) {
  const t = useText()
  const [waiting, setWaiting] = useState(false)
  // Null means no failure. An empty string is a failure without a code and still shows a message,
  // which is why the test below is against null and not for truth.
  const [failure, setFailure] = useState<string | null>(null)
  const isShown = useShown()
  // However the screen is left, no sign-in goes on behind it.
  useEffect(() => () => void api.cancelSignInModel().catch(() => {}), [api])

  // The button is disabled while this waits, so one screen runs one sign-in at a time. A new
  // attempt clears the previous failure first.
  async function signIn(): Promise<void> {
    setWaiting(true)
    setFailure(null)
    try {
      const reply = await api.signInModel()
      // Returning from inside the try still passes through the finally, so the button is enabled
      // again after a refusal.
      if (!reply.ok) return setFailure(reply.error ?? '')
      // Comes before the check that the screen is shown: a reply that arrives late is still taken
      // over, and only the move to the next screen is dropped.
      await takeOver(reply)
      if (isShown()) onConnected(reply)
    } catch {
      // A rejection of either call, the sign-in or the takeover, lands here and carries no code.
      setFailure('')
    } finally {
      setWaiting(false)
    }
  }

  return (
    <section>
      <SectionHead ink title={t('connect.openrouter.title')} />
      <Prose className="connect-lead">{t('connect.openrouter.intro')}</Prose>
      <WhatWouldBeSent />
      <Block
        title={t('connect.openrouter.where.title')}
        lines={(['body', 'policy', 'recordings'] as const).map((line) => t(`connect.openrouter.where.${line}`))}
      >
        <p>
          <Outside href={ROUTER_PAGES.privacyUrl}>{t('connect.openrouter.where.privacy')}</Outside>
        </p>
      </Block>
      <Block
        title={t('connect.openrouter.billing.title')}
        lines={[t('connect.openrouter.billing.body'), t('connect.openrouter.billing.quillbeam')]}
      />
      <Block
        title={t('connect.openrouter.before.title')}
        lines={[t('connect.openrouter.before.body'), t('connect.openrouter.before.quillbeam')]}
      />
      <div className="connect-decision">
        <p>{typeset(t('connect.openrouter.browser'))}</p>
        <div className="connect-buttons">
          <Button kind="main" disabled={waiting} onClick={() => void signIn()}>
            {t('connect.openrouter.open')}
          </Button>
          <Button kind="plain" onClick={onBack}>
            {t('connect.openrouter.cancel')}
          </Button>
        </div>
        {waiting && <Working>{t('connect.openrouter.waiting')}</Working>}
        {failure !== null && <SignInFailure code={failure} />}
      </div>
    </section>
  )
}

/**
 * Tries three answers, from the most precise to the most general: the sign-in's own refusals, the
 * known provider errors, then a general sentence.
 */
function SignInFailure({ code }: { code: string }) {
  const t = useText()
  const text = useGuideText()
  // Taking the value from the list, not from the argument, gives it the narrow type that the text
  // key needs.
  const refusal = REFUSALS.find((known) => known === code)
  if (refusal) return <ConnectFailure text={t(`connect.openrouter.refusal.${refusal}`)} />
  const row = classifyGuideError(code, 'openrouter')
  // FALLBACK is recognised by identity, as the very row that the classifier returns when nothing
  // fits. If plainSentence has nothing to add, the general sentence stands alone.
  if (row === FALLBACK) {
    return <ConnectFailure text={[t('connect.openrouter.failed'), plainSentence(code)].filter(Boolean).join(' ')} />
  }
  // A new account has no credit yet, and its owner needs to hear that rather than start again.
  const page = pageFor(row, 'openrouter')
  // The remedy is a link when the row has a page and plain text when it has none. For
  // "model_upstream_402" the text asks for payment and the link leads to the credits page.
  const action = text(row.action, { brand: 'OpenRouter' })
  return (
    <ConnectFailure text={`${t('connect.openrouter.failed')} ${guideFailureText(code, 'openrouter', text)}`}>
      <div className="connect-remedy">{page ? <Outside href={page}>{action}</Outside> : action}</div>
    </ConnectFailure>
  )
}
