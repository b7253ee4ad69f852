/*
 * Shows the firms of the site as rows that are edited in place, with a form for a new one below.
 * What is typed in a row stays in its SettlingField until it settles, so the store gets one change
 * per edit and not one per keystroke. A request for a missing address works on both parts: the
 * form takes over the company if the site lacks it, and the page then leads to the address field
 * of the row or of the form. Each change is held back while the register is read-only.
 */
import {
  type ComponentProps,
  memo,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { ActionEntry, Stakeholder } from '../../../core/siteRecords.ts'
import { plainAddress, usableAddress } from '../../../core/register/firmAddresses.ts'
import { isCalled } from '../../../core/register/firmNames.ts'
import { addressOf } from '../../../core/register/sitePeople.ts'
import { isOurName } from '../../../core/register/ourName.ts'
import { Button } from '../../look/Button.tsx'
import { Cells, Field } from '../../look/Field.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { leadTo } from '../../look/leadTo.ts'
import { Empty, SectionHead } from '../../look/Page.tsx'
import { Tag } from '../../look/Tag.tsx'
import type { FirmFocus } from '../../shell/screenRequests.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { addStakeholder, removeStakeholder, updateStakeholder } from '../../store/register/changeStakeholders.ts'
import { usePeople } from '../../store/register/usePeople.ts'
import { getState, useDesk } from '../../store/state.ts'
import { toast } from '../../store/showNotices.ts'
import { AddressOffers, TakeAll } from '../shared/AddressOffers.tsx'
import { isReadOnly } from './refuseChange.ts'
import { TradeField } from './TradeField.tsx'
import './Stakeholders.css'

interface StakeholdersProps {
  /** A firm of this site to which a letter lacks the address. */
  focus: FirmFocus | null
}

/** The companies of the site, with the addresses to which reminders go. */
export function Stakeholders({ focus }: StakeholdersProps) {
  const t = useText()
  const stakeholders = useDesk((state) => state.stakeholders)
  const actions = useDesk((state) => state.actions)
  // Each firm is matched against the groups of actions, so the counts are kept until one of the
  // two lists changes.
  const counts = useMemo(() => countActions(stakeholders, actions), [stakeholders, actions])
  const people = usePeople()
  // The rows look themselves up here with `includes`, which compares by identity. The firms must
  // therefore stay the store's own objects; copies of them would leave each row unmarked.
  const wanting = useMemo(
    () => people.stakeholders.filter((one) => !addressOf(people.site, one) && !isOurName(people, one.company)),
    [people],
  )
  // The last rows of a long register come in above the field, and would push it away.
  const wanted = useDeferredValue(focus, null)
  // On the first render `wanted` is null and this does nothing; the request follows in the
  // deferred render. The form gets `focus` without that delay, so the company can be filled in
  // before the page leads to it.
  useEffect(() => {
    if (wanted) leadTo(addressField(wanted.company))
  }, [wanted])
  return (
    <section className="stakeholders">
      <SectionHead title={t('register.stakeholders.title')} ink>
        <span className="second-line">{t('register.stakeholders.meta', { n: stakeholders.length })}</span>
        <TakeAll companies={wanting.map(({ company }) => company)} />
      </SectionHead>
      <ul>
        {stakeholders.map((stakeholder) => (
          <StakeholderLine
            key={stakeholder.id}
            stakeholder={stakeholder}
            count={counts.get(stakeholder.id) ?? 0}
            isWanting={wanting.includes(stakeholder)}
          />
        ))}
        {stakeholders.length === 0 && (
          <li>
            <Empty sentence={t('register.stakeholders.empty')} />
          </li>
        )}
      </ul>
      <NewStakeholder asked={focus} />
    </section>
  )
}

/** The field of whoever lacks an address at a firm. One that was removed is entered anew. */
function addressField(company: string): string {
  // Read at the moment of the call. Taking these from props would make them dependencies of the
  // effect, and each later edit would lead the user back to the field.
  const { site, stakeholders } = getState()
  const firm = stakeholders.filter((one) => isCalled(one, company))
  // Several rows can go by the same name. If the first has an address and the second has none, the
  // second is chosen; if all have one, the first. Without a match the field of the form is used.
  const wanting = firm.find((one) => !addressOf(site, one)) ?? firm[0]
  return wanting ? fieldId(wanting) : NEW_ADDRESS
}

const NEW_ADDRESS = 'new-address'

/**
 * Used for the field's `id` and for finding it again, so both sides change together.
 */
function fieldId({ id }: Stakeholder): string {
  return `address-${id}`
}

/** An action belongs to its stakeholder, or to the company that it names. */
function countActions(stakeholders: Stakeholder[], actions: ActionEntry[]): Map<string, number> {
  // Either link is enough: an action with the id of one firm and the name of another counts for
  // both.
  const owns =
    ({ id, company }: Stakeholder) =>
    (action: ActionEntry) =>
      action.stakeholderId === id || action.owner === company
  // One group per distinct pair of id and owner, so a firm is tested against pairs and not against
  // actions: 300 actions in 5 pairs take 5 tests per firm. The line break keeps the two parts of
  // the key apart.
  const byOwner = [...Map.groupBy(actions, ({ stakeholderId, owner }) => `${stakeholderId}\n${owner}`).values()]
  // Within a group both fields are the same, so its first action answers for the rest. Groups are
  // created by an action and can't be empty, hence the `!`. A firm that owns groups of 3 and 2
  // gets 5, one without a group gets 0.
  return new Map(stakeholders.map((one) => [one.id, byOwner.filter(([first]) => owns(one)(first!)).flat().length]))
}

interface StakeholderLineProps {
  stakeholder: Stakeholder
  count: number
  /** No letter can reach them yet. */
  isWanting: boolean
}

/**
 * The props are the stored firm and two plain values, so a change to one firm leaves the other
 * rows alone as long as their objects are kept.
 */
const StakeholderLine = memo(function StakeholderLine({ stakeholder, count, isWanting }: StakeholderLineProps) {
  const t = useText()
  const { id, company, contact, tradeCode, email } = stakeholder
  // May be an address that the row's own `email` doesn't hold. It is shown as a placeholder and
  // not as the value, so leaving the field doesn't store it.
  const address = useDesk(({ site }) => addressOf(site, stakeholder))
  // A firm without actions is marked only while its field is empty. With a count of 0 and an
  // unusable text in `email`, the mark and the offers are left out, but the hint below still
  // shows.
  const wanting = isWanting && (count > 0 || !email)
  const unused = email && !usableAddress(email)
  return (
    <li className="stakeholder" ref={handOnFocus}>
      <div>
        <p className="stakeholder-company">{company}</p>
        <p className="second-line">{t('register.stakeholders.action', { count })}</p>
      </div>
      <SettlingField
        aria-label={t('register.stakeholders.contactAria', { company })}
        stored={contact}
        onSettled={(text) => updateStakeholder(id, { contact: text })}
      />
      <span>
        <Tag>{tradeCode}</Tag>
      </span>
      <div>
        <SettlingField
          id={fieldId(stakeholder)}
          type="email"
          aria-label={t('register.stakeholders.emailAria', { company })}
          placeholder={address || t('register.stakeholders.emailPlaceholder')}
          missing={wanting}
          hint={unused && t(plainAddress(email) ? 'register.stakeholders.unread' : 'common.notAnAddress')}
          stored={email}
          onSettled={(text) => updateStakeholder(id, { email: text })}
        />
        {wanting && <AddressOffers companies={[company]} />}
      </div>
      <Button
        kind="plain"
        small
        title={t('register.stakeholders.removeTitle')}
        aria-label={`${t('register.stakeholders.remove')} ${company}`}
        onClick={() => isReadOnly() || removeStakeholder(id)}
      >
        {t('register.stakeholders.remove')}
      </Button>
    </li>
  )
})

interface SettlingFieldProps extends ComponentProps<typeof Field> {
  stored: string
  onSettled: (text: string) => void
}

/** A field that is saved when the user leaves it or presses Enter; Escape brings back what was saved. */
function SettlingField({ stored, onSettled, ...field }: SettlingFieldProps): ReactNode {
  // `undefined` means that nothing is being typed and the stored text shows. An empty string is an
  // edit: the user has cleared the field, and `??` keeps it that way.
  const [typed, setTyped] = useState<string>()

  function settle(): void {
    // Spaces around the stored text don't count as a change, but a text that did change is handed
    // on untrimmed.
    if (typed !== undefined && typed.trim() !== stored && !isReadOnly()) onSettled(typed)
    // Cleared after saving, so the blur that follows Enter finds nothing to save a second time.
    // When the change was refused, this brings the stored text back.
    setTyped(undefined)
  }
  // Another screen may be opened by a key, while the field still has the focus.
  const settleLast = useEffectEvent(settle)
  // The cleanup runs once, at unmount, and the effect event lets it see the latest `typed`.
  // Calling `settle` directly would use the one from the first render, where nothing was typed
  // yet.
  useEffect(() => () => settleLast(), [])

  return (
    <Field
      {...field}
      value={typed ?? stored}
      onChange={(event) => setTyped(event.target.value)}
      onBlur={settle}
      onKeyDown={({ key }) => {
        if (key === 'Enter') settle()
        if (key === 'Escape') setTyped(undefined)
      }}
    />
  )
}

const BLANK = { company: '', contact: '', tradeCode: 'TCE', email: '' }

/** `asked` is a firm to which a letter lacks the address. If the site doesn't have it, only that is left to type. */
function NewStakeholder({ asked }: { asked: FirmFocus | null }) {
  const t = useText()
  const [values, setValues] = useState(BLANK)
  useEffect(() => {
    // A firm that the site has is dealt with in its own row. The store is read once per request:
    // with a subscription, removing the firm later would fill the form again.
    if (!asked || getState().stakeholders.some((one) => isCalled(one, asked.company))) return
    const { company } = asked
    // If the form already holds this company, the contact and address typed so far are kept. For
    // another company they are blanked, so that they don't end up with the wrong firm.
    setValues((before) => (before.company === company ? before : { ...BLANK, company }))
  }, [asked])
  const first = useRef<HTMLInputElement>(null)
  // Builds on the values of the current render, so fields that change in the same event belong in
  // one patch.
  const change = (patch: Partial<typeof BLANK>) => setValues({ ...values, ...patch })

  function add(): void {
    if (isReadOnly()) return
    const added = addStakeholder(values)
    // The values stay in the form after a failure, so the user can correct them instead of typing
    // them again.
    if (!added) return toast(t('register.stakeholders.failedTitle'), t('register.stakeholders.failedDetail'))
    toast(t('register.stakeholders.added'), [added.company, added.email].filter(Boolean).join(' · '), 'ok')
    setValues(BLANK)
    // Back to the company field, ready for the next firm.
    first.current?.focus()
  }

  return (
    <form
      className="new-stakeholder"
      aria-label={t('register.stakeholders.add')}
      onSubmit={(event) => {
        event.preventDefault()
        add()
      }}
    >
      <Cells>
        <Field
          ref={first}
          label={t('register.stakeholders.company')}
          required
          value={values.company}
          onChange={(event) => change({ company: event.target.value })}
        />
        <Field
          label={t('register.stakeholders.contact')}
          value={values.contact}
          onChange={(event) => change({ contact: event.target.value })}
        />
        <TradeField value={values.tradeCode} onTrade={(tradeCode) => change({ tradeCode })} />
        <Field
          id={NEW_ADDRESS}
          label={t('register.stakeholders.email')}
          type="email"
          value={values.email}
          onChange={(event) => change({ email: event.target.value })}
        />
        <Button type="submit">{t('register.stakeholders.add')}</Button>
      </Cells>
    </form>
  )
}
