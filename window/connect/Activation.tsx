/*
 * Shows which treatments a connection would carry, what that costs and what is read at once, and
 * activates them when the user agrees. ActivationScreen keeps the proposal in its own state and
 * sends every proposed treatment with the revision that was shown. If the answer says that the
 * proposal is outdated, it builds a new list from the current settings and waits for another
 * press. The lists draw nothing when they are empty. The credit and the observed cost appear only
 * for a connection through OpenRouter; others get a single sentence about cost.
 */
import { type ReactNode, useEffect, useState } from 'react'
import type { Bridge } from '../../bridge/operations.ts'
import type { AccountReading } from '../../bridge/bridgeRecords.ts'
import { MEASURED_ON, observedTranscription, productionObservation } from '../../core/models/transcriptionCost.ts'
import { isInService, routeFor } from '../../core/models/routeTreatments.ts'
import { placeOf } from '../../core/models/modelsOnThisMachine.ts'
import {
  emptyRouting,
  type ProposedTreatment,
  type Treatment,
  type TreatmentsOutcome,
} from '../../core/models/treatments.ts'
import type { Translate } from '../../locales/text.ts'
import { Button } from '../look/Button.tsx'
import { SectionHead } from '../look/Page.tsx'
import { Prose, typeset } from '../look/typeset.tsx'
import { failureText } from '../store/bridge.ts'
import { formatDate, localToday } from '../store/interfaceDates.ts'
import { reasonWithCode } from '../store/explainFailure.ts'
import { currentSystemLocale, useText } from '../store/interfaceLanguage.ts'
import { routeLine } from '../store/models/describeConnection.ts'
import { usd } from '../store/models/formatCost.ts'
import { searchedSince } from '../store/pieces/askModels.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { getState, useDesk } from '../store/state.ts'
import { ConnectFailure } from './ConnectFailure.tsx'
import { connectionFor } from './proposeConnection.ts'
import { Block } from './Block.tsx'
import { envelope, neverInService, outcomeNow, type Review } from './reviewActivation.ts'
import './Activation.css'

interface ActivationScreenProps {
  api: Bridge
  connection: Review
  onActivated: (treatments: Treatment[]) => Promise<void>
  onDemo: () => void
  onLater: () => void
  /** The proof, once it is asked for. */
  children: ReactNode
}

/**
 * Refusals after which the list is built anew. Any other error leaves the list as it is and only
 * gives the reason.
 */
const OUTDATED = ['proposition_perimee', 'revision_perimee', 'traitement_non_propose', 'connexion_absente']

/** What a new connection would carry, and where. It carries nothing before the user activates it here. */
export function ActivationScreen({ api, connection, onActivated, onDemo, onLater, children }: ActivationScreenProps) {
  const t = useText()
  const routing = useDesk((state) => state.settings.routing) ?? emptyRouting()
  // Only what the user has seen is activated: the list moves after a refusal alone, never under their eyes.
  const [{ proposed, unavailable, kept }, setOutcome] = useState<TreatmentsOutcome>(connection)
  // Disables the main button while an activation runs, so that a second press cannot send the same
  // proposal again.
  const [busy, setBusy] = useState(false)
  const [failure, setFailure] = useState<{ error: string; shownAnew?: boolean } | null>(null)
  const viaRouter = connection.model.kind === 'openrouter'
  // Looked up in the current routing and possibly absent, hence the checks on it below.
  const access = connectionFor({ routing }, connection.model)
  // A missing test decides first, even if the access is in service: a review opened again later
  // must not speak of a call that has just succeeded.
  const lead = !connection.test ? 'leadSaved' : isInService(routing, access) ? 'leadInService' : 'lead'
  // The worksheet's route stands for the whole connection when no treatment is proposed, because
  // there is then no proposed place to look at.
  const route = access && routeFor(access, 'worksheet')
  const here = route && placeOf(route.evidence, access, route.requestedModel).kind === 'this-device'
  // The length is checked first because every() is true for an empty list, which would call any
  // connection local. With proposals, a single one placed elsewhere is enough to lose the text for
  // this device.
  const local = proposed.length > 0 ? proposed.every(({ place }) => place.kind === 'this-device') : here
  const cost = t(local ? 'connect.activation.costOnThisDevice' : 'connect.activation.costUnknownProvider')

  async function activate(): Promise<void> {
    setBusy(true)
    setFailure(null)
    try {
      // Each treatment goes out with the revision on screen, for example { report: 2 }, so that a
      // change made meanwhile can be noticed. A call that throws is turned into the same shape as
      // a refusal, and both take the path below.
      const answer = await api
        .activateModel(Object.fromEntries(proposed.map(({ treatment, revision }) => [treatment, revision])))
        .catch((error: unknown) => ({ ok: false, error: failureText(error) }) as const)
      // The await keeps the button busy until onActivated has finished. Without it, the finally
      // block would run as soon as the promise was returned.
      if (answer.ok) return await onActivated(answer.activated)
      // The reason is shown before the settings are fetched, so the user does not wait for it.
      setFailure(answer)
      if (!OUTDATED.includes(answer.error)) return
      // Changes no setting itself, but has to finish before the store is read, since the new list
      // is built from what the store holds then.
      await setSettings({})
      // Read from the store and not from "routing" above, which still has the value of the render
      // in which the button was pressed.
      const { settings } = getState()
      setOutcome(outcomeNow(settings.routing ?? emptyRouting(), connectionFor(settings, connection.model)))
      // Set only once the new list is in place, because it adds the remark that the list is shown
      // anew. Nothing is sent again by itself: the user has to press once more, with the new list
      // in view.
      setFailure({ ...answer, shownAnew: true })
    } finally {
      // Reached after success, after a refusal and after the early return alike, so the button
      // never stays blocked.
      setBusy(false)
    }
  }

  // Used only while something is proposed. That nothing was ever sent may be said only if no
  // connection has been in service.
  const untouched = neverInService(routing) ? 'nothingSent' : 'notBeforeActivation'
  return (
    <section>
      <SectionHead ink title={t('connect.activation.title')} />
      <Prose className="connect-lead">{t(`connect.activation.${lead}`)}</Prose>
      <Proposals routes={proposed} />
      <TreatmentList title={t('connect.activation.unavailableTitle')} treatments={unavailable} />
      <TreatmentList
        title={t('connect.activation.keptTitle')}
        treatments={kept}
        note={t('connect.activation.keptNote')}
      />
      {viaRouter && <Credit api={api} />}
      <Block title={t('connect.activation.costTitle')} lines={viaRouter ? observedCost(t) : [cost]} />
      <div className="connect-decision pinned">
        <strong>{typeset(t(`connect.activation.${proposed.length > 0 ? untouched : 'nothingProposed'}`))}</strong>
        <ReadAtOnce routes={proposed} />
        <div className="connect-buttons">
          <Button kind="main" disabled={busy || proposed.length === 0} onClick={() => void activate()}>
            {t(busy ? 'connect.activation.activating' : 'connect.activation.activate')}
          </Button>
          <Button onClick={onDemo}>{t('connect.activation.demo')}</Button>
          <Button kind="plain" onClick={onLater}>
            {t(proposed.length > 0 ? 'connect.activation.later' : 'common.close')}
          </Button>
        </div>
        {failure && (
          <ConnectFailure text={t('connect.activation.failed', { error: reasonWithCode(failure.error) || '—' })}>
            {failure.shownAnew && <p className="connect-remedy">{typeset(t('treatments.shownAnew'))}</p>}
          </ConnectFailure>
        )}
      </div>
      {children}
    </section>
  )
}

function Proposals({ routes }: { routes: ProposedTreatment[] }) {
  const t = useText()
  if (routes.length === 0) return null
  return (
    <Block title={t('connect.activation.proposedTitle')}>
      <ul className="connect-proposals">
        {routes.map((route) => (
          <li key={route.treatment}>
            <strong>{t(`treatments.${route.treatment}.title`)}</strong>
            <p className="second-line">{typeset(routeLine(t, route))}</p>
          </li>
        ))}
      </ul>
    </Block>
  )
}

/** What an activation sets going by itself. All else waits for a question or a meeting. */
function ReadAtOnce({ routes }: { routes: ProposedTreatment[] }) {
  const t = useText()
  // The demonstration, which a newcomer connects from, stands still on a day of its own.
  const since = formatDate(searchedSince(localToday()))
  // The order is that of this pair, whatever the order of the routes. If only "document_reading"
  // is proposed, a single line appears, and with neither of the two the whole part is left out.
  const begun = (['commitment_extraction', 'document_reading'] as const).filter((treatment) =>
    routes.some((route) => route.treatment === treatment),
  )
  if (begun.length === 0) return null
  return (
    <div className="second-line">
      <p>{typeset(t('connect.activation.atOnce'))}</p>
      <ul className="connect-dashes">
        {begun.map((treatment) => (
          <li key={treatment}>{typeset(t(`connect.activation.atOnce.${treatment}`, { since }))}</li>
        ))}
      </ul>
    </div>
  )
}

function TreatmentList({ title, treatments, note }: { title: string; treatments: Treatment[]; note?: string }) {
  const t = useText()
  if (treatments.length === 0) return null
  return (
    <Block title={title}>
      <ul>
        {treatments.map((treatment) => (
          <li key={treatment}>{t(`treatments.${treatment}.title`)}</li>
        ))}
      </ul>
      {note && <p className="second-line">{typeset(note)}</p>}
    </Block>
  )
}

function Credit({ api }: { api: Bridge }) {
  const t = useText()
  // Three states: undefined while the account is being read, null if that failed, and otherwise
  // the reading. The first is drawn as "…", so that waiting does not look like an unknown credit.
  const [account, setAccount] = useState<AccountReading | null>()
  useEffect(() => {
    api.readModelAccount().then(setAccount, () => setAccount(null))
  }, [api])
  return (
    <Block title={t('connect.activation.creditTitle')} lines={[account === undefined ? '…' : creditLine(t, account)]} />
  )
}

/**
 * A failed reading and an account that yields no amount end in the same sentence. A missing part
 * is told before the kind of bound, so a partial amount is not presented as the full one.
 */
function creditLine(t: Translate, account: AccountReading | null): string {
  const credit = account && envelope(account)
  if (!account || !credit) return t('connect.activation.creditUnknown')
  const time = new Date(account.readAt).toLocaleTimeString(currentSystemLocale(), {
    hour: '2-digit',
    minute: '2-digit',
  })
  const values = { amount: usd(credit.amount), time }
  if (credit.missing) {
    const missing = t(`connect.activation.creditMissing.${credit.missing}`)
    return t('connect.activation.creditPartial', { ...values, missing })
  }
  return t(
    credit.bound === 'key-limit' ? 'connect.activation.creditKeyLimit' : 'connect.activation.creditBalance',
    values,
  )
}

/**
 * Gives two sentences: the sample that matches production use, then another one beside it to show
 * that the amount is no fixed price.
 */
function observedCost(t: Translate): string[] {
  const measured = observedTranscription()
  const ours = productionObservation(measured)
  // Compares by identity, so it relies on productionObservation returning an element of this same
  // list and not a copy. If there is no second sample, the sentence shows "—" in both places.
  const other = measured.observations.find((sample) => sample !== ours)
  return [
    t('connect.activation.costObserved', {
      amount: usd(ours.usdPerHour),
      model: measured.model,
      seconds: ours.sampleSeconds,
      date: MEASURED_ON,
      shape: t(`connect.activation.costShape.${ours.shape}`),
    }),
    t('connect.activation.costNotATariff', {
      other: other ? usd(other.usdPerHour) : '—',
      otherShape: other ? t(`connect.activation.costShape.${other.shape}`) : '—',
    }),
  ]
}
