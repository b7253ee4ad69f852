/*
 * Lays out the ways to a model: signing in to the router, following a provider's guide, pasting a
 * key, or going on without one. The parent holds both folds and receives nearly every choice
 * through a callback; only taking back an earlier refusal is written to the store from here.
 * Whether a connection already exists decides if the last button keeps it or does without.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import type { Bridge } from '../../bridge/operations.ts'
import { ANTHROPIC, AZURE, type Guide, MISTRAL, OLLAMA, OPENAI } from '../../core/guides/guides.ts'
import { Button } from '../look/Button.tsx'
import { Tag } from '../look/Tag.tsx'
import { Prose, typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { setModelDeclined } from '../store/settings/firstStepsState.ts'
import { useDesk } from '../store/state.ts'
import { useGuideText } from './guideText.ts'
import { OpenRouterBand } from './OpenRouter.tsx'
import { Block } from './Block.tsx'
import { PayerActions } from './MailToPayer.tsx'
import { TechnicalPanel } from './TechnicalSettings.tsx'
import './ProviderChoice.css'

/**
 * Shown at once and in this order. The footnote at the foot of the page is looked for in these
 * guides alone.
 */
const FIRST_GUIDES = [MISTRAL, OPENAI]
/** They unfold below the first ones. */
const OTHER_GUIDES = [AZURE, ANTHROPIC, OLLAMA]
/**
 * Compared by identity in ProviderRow, so it has to be the same object as the one in the list.
 */
const RECOMMENDED = MISTRAL

interface ProviderChoiceProps {
  api: Bridge
  /**
   * A connection exists already. The last button then offers to keep it, and an earlier refusal is
   * no longer mentioned.
   */
  configured: boolean
  /** The other providers are unfolded. */
  advanced: boolean
  /**
   * Whether the technical panel is open. It sits inside the advanced part, so it is seen only when
   * that is unfolded too.
   */
  technical: boolean
  onAdvanced: () => void
  onTechnical: () => void
  onRouter: () => void
  onGuide: (guide: Guide) => void
  onPaste: () => void
  onWithout: () => void
  onKeep: () => void
  onPayer: () => void
}

/** What a model would do and receive, and the ways to one. */
export function EntryScreen({ api, configured, advanced, technical, ...on }: ProviderChoiceProps) {
  const t = useText()
  const text = useGuideText()
  // A configured connection outweighs a stored refusal: with both set this is false, and the
  // button offers to keep the connection.
  const declined = useDesk((state) => state.modelDeclined) && !configured
  // The text behind the asterisk that ProviderRow puts after a summary. The first footnote found
  // is printed, once for the whole page.
  const footnote = FIRST_GUIDES.find((guide) => guide.footnote)?.footnote
  // Both groups are drawn by the same function, so a guide can move from one list to the other
  // without further changes.
  const rows = (guides: Guide[]) =>
    guides.map((guide) => <ProviderRow key={guide.provider} guide={guide} onOpen={() => on.onGuide(guide)} />)
  // The status element stays in the page while it is empty, because screen readers announce a
  // change inside a live region more reliably than a region that appears with its text. The
  // advanced part is hidden and not removed, so the state of its panel survives folding. The mail
  // to the payer takes Mistral's steps, as no provider has been chosen yet.
  return (
    <div>
      <div className="connect-leads">
        <Prose>{t('connect.lead.two')}</Prose>
        <Prose>{t('connect.lead.three')}</Prose>
      </div>
      <OpenRouterBand onOpen={on.onRouter} />
      <p className="connect-or">{typeset(t('connect.orOwnKey'))}</p>
      {rows(FIRST_GUIDES)}
      <div className="connect-buttons">
        <Button onClick={on.onPaste}>{t('connect.haveKey')}</Button>
        <Button icon={advanced ? ChevronUp : ChevronDown} aria-expanded={advanced} onClick={on.onAdvanced}>
          {t(advanced ? 'connect.advancedHide' : 'connect.advancedShow')}
        </Button>
        <span className="connect-gap" role="status">
          {declined && t('connect.withoutState')}
        </span>
        {declined ? (
          <Button kind="link" onClick={() => setModelDeclined(false)}>
            {t('connect.withoutUndo')}
          </Button>
        ) : (
          <Button kind="link" onClick={configured ? on.onKeep : on.onWithout}>
            {t(configured ? 'connect.keepConnection' : 'connect.without')}
          </Button>
        )}
      </div>
      <div className="connect-advanced" hidden={!advanced}>
        {rows(OTHER_GUIDES)}
        <TechnicalPanel api={api} open={technical} onToggle={on.onTechnical} />
      </div>
      <div className="connect-aside">
        <Block
          title={t('connect.cost.title')}
          lines={[t('connect.cost.unknown'), t('connect.cost.noEstimate'), t('connect.cost.local')]}
        />
        <Block title={t('connect.payer.title')} lines={[t('connect.payer.body')]}>
          <PayerActions provider="mistral" onUse={on.onPayer} />
        </Block>
      </div>
      {footnote && <p className="connect-foot smallest">{typeset(`* ${text(footnote)}`)}</p>}
    </div>
  )
}

/**
 * One provider as a labelled group, so that the identical "open" buttons can be told apart by the
 * brand around them.
 */
function ProviderRow({ guide, onOpen }: { guide: Guide; onOpen: () => void }) {
  const t = useText()
  const text = useGuideText()
  return (
    <div className="connect-way" role="group" aria-label={guide.brand}>
      <h3>
        {guide.brand} {guide === RECOMMENDED && <Tag>{t('connect.recommended')}</Tag>}
      </h3>
      <p>{typeset(text(guide.summary) + (guide.footnote ? ' *' : ''))}</p>
      <Button onClick={onOpen}>{t('connect.openGuide')}</Button>
    </div>
  )
}
