import { Plus } from 'lucide-react'
import { useMemo } from 'react'
import { isUnread } from '../../../core/register/firmAddresses.ts'
import { type Offer, offersFor } from '../../../core/register/suggestAddresses.ts'
import type { Writer } from '../../../core/register/whoHasWritten.ts'
import { Button } from '../../look/Button.tsx'
import { handOnFocus } from '../../look/handOnFocus.ts'
import { useText } from '../../store/interfaceLanguage.ts'
import { usePeople } from '../../store/register/usePeople.ts'
import { takeAddress } from '../../store/register/changeStakeholders.ts'
import './AddressOffers.css'

interface AddressOffersProps {
  /** Firms without an address. */
  companies: readonly string[]
  /** Another address that may be the first one's. */
  also?: Writer
}

/** So many people of one firm can be told apart at a glance. */
const MOST = 3

/** The addresses that mails have brought for firms without one. Nothing goes there until the user has taken them. */
export function AddressOffers({ companies, also }: AddressOffersProps) {
  const offers = useOffers(companies)
  const isNew = also && !isUnread(also) && !offers.some(({ address }) => address === also.address)
  const all = isNew ? [...offers, { ...also, company: companies[0]!, isSure: false }] : offers
  if (all.length === 0) return null
  return (
    <ul className="address-offers second-line" ref={handOnFocus}>
      {all.map((offer) => (
        <OfferLine key={`${offer.company} ${offer.address}`} {...offer} isNamed={companies.length > 1} />
      ))}
      <TakeAll companies={companies} as="li" />
    </ul>
  )
}

type FirmsOffer = Offer & { company: string }

function useOffers(companies: readonly string[]): FirmsOffer[] {
  const people = usePeople()
  // Two people of one firm are offered the same.
  const names = [...new Set(companies)].join('|')
  return useMemo(
    () =>
      names.split('|').flatMap((company) => {
        const offers = offersFor(people, company).slice(0, MOST)
        return offers.map((offer) => ({ ...offer, company }))
      }),
    [people, names],
  )
}

function OfferLine({ company, isNamed, ...offer }: FirmsOffer & { isNamed: boolean }) {
  const t = useText()
  const { name, address, subject } = offer
  const label = t('register.stakeholders.offer', { email: address, company })
  return (
    <li ref={handOnFocus}>
      {isNamed && <span>{`${company} : `}</span>}
      <Button kind="link" icon={Plus} title={label} aria-label={label} onClick={() => takeAddress(company, offer)}>
        {[name, address].filter(Boolean).join(' · ')}
      </Button>
      {subject && <span> {t('register.stakeholders.offerSubject', { subject })}</span>}
    </li>
  )
}

/** Takes at once the addresses of several firms, where there is nothing to choose. */
export function TakeAll({ companies, as: Place = 'span' }: { companies: readonly string[]; as?: 'li' | 'span' }) {
  const t = useText()
  const sure = useOffers(companies).filter(({ isSure }) => isSure)
  if (sure.length < 2) return null
  const firms = sure.map(({ company, address }) => `${company} · ${address}`).join('\n')
  return (
    <Place ref={handOnFocus}>
      <Button
        kind="link"
        title={firms}
        onClick={() => sure.forEach(({ company, ...offer }) => takeAddress(company, offer))}
      >
        {t('register.stakeholders.offerAll', { count: sure.length })}
      </Button>
    </Place>
  )
}
