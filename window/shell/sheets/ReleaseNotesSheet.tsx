/*
 * Lists security bulletins first and then the releases, each entry as a tag beside its text. The
 * texts follow the interface language: a bulletin has separate fields for French and English, a
 * release item is indexed by the language code. The lists are shown in the order in which they are
 * passed, and the button, Escape and a click outside all call `onClose`.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import type { Bulletin } from '../../../bridge/bridgeRecords.ts'
import { MAKER_SITE } from '../../../core/makerAddresses.ts'
import { Button } from '../../look/Button.tsx'
import { Sheet } from '../../look/Sheet.tsx'
import { typeset } from '../../look/typeset.tsx'
import { currentLanguage, useText } from '../../store/interfaceLanguage.ts'
import { filmUrl, formatDay } from './releasesAndBulletins.ts'
import type { ReleaseNote } from './releaseNotes.ts'
import { useEscape } from './useEscape.ts'
import './ReleaseNotesSheet.css'

/**
 * Either list may be empty; FirstSheets renders the sheet only when at least one of them has an
 * entry.
 */
interface ReleaseNotesSheetProps {
  releases: ReleaseNote[]
  bulletins: Bulletin[]
  onClose: () => void
}

/** What an update brought, and the security bulletins that concern the installed version. */
export function NotesSheet({ releases, bulletins, onClose }: ReleaseNotesSheetProps) {
  const t = useText()
  const language = currentLanguage()
  const sheet = useRef<HTMLDivElement>(null)
  // Moves the focus into the sheet once, after the first render has filled the ref.
  useEffect(() => sheet.current?.focus(), [])
  useEscape(onClose)
  // A single release without bulletins needs no heading, as its version stands in the foot. Two
  // releases, or one release beside a bulletin, get a heading each to keep the parts of the list
  // apart.
  const titled = releases.length > 1 || bulletins.length > 0
  const lineOf = ({ version, date }: ReleaseNote): string => t('notes.version', { version, date: formatDay(date) })
  // Undefined for no release or for several, which leaves the foot's line empty. With one release
  // and one bulletin, the version appears both in the foot and as a heading.
  const [only] = releases.length === 1 ? releases : []

  return (
    <Sheet
      ref={sheet}
      low
      reading
      width={760}
      className="notes"
      over={t('notes.label')}
      title={t('notes.title')}
      intro={t('notes.intro')}
      onOutside={onClose}
      foot={
        <>
          <span className="second-line">{only && lineOf(only)}</span>
          <span className="gap" />
          <Button kind="main" onClick={onClose}>
            {t('notes.close')}
          </Button>
        </>
      }
    >
      <div className="notes-list">
        {bulletins.length > 0 && <h2 className="notes-version">{typeset(t('notes.bulletins'))}</h2>}
        {bulletins.map(({ id, url, fr, en, actionFr, actionEn }) => (
          <Item key={id} tag={t('notes.kind.avis')} text={language === 'en' ? en : fr}>
            <p className="notes-action">
              {typeset(language === 'en' ? actionEn : actionFr)}{' '}
              {url && (
                <a href={url} target="_blank" rel="noreferrer">
                  {t('notes.more')}
                </a>
              )}
            </p>
          </Item>
        ))}
        {releases.map((release) => (
          <section key={release.version}>
            {titled && <h2 className="notes-version">{lineOf(release)}</h2>}
            {release.items.map((item) => (
              <Item key={item.fr} tag={t(`notes.kind.${item.kind}`)} text={item[language]}>
                {item.film && (
                  <a
                    href={filmUrl(item.film, language)}
                    title={t('notes.filmTitle', { host: new URL(MAKER_SITE).host })}
                    target="_blank"
                    rel="noreferrer"
                  >
                    {t('notes.film')}
                  </a>
                )}
              </Item>
            ))}
          </section>
        ))}
      </div>
    </Sheet>
  )
}

/**
 * The children come below the text: a bulletin passes its advice and link, a release item its film
 * link or nothing. The text goes through `typeset`, the tag is shown as it is.
 */
function Item({ tag, text, children }: { tag: string; text: string; children?: ReactNode }) {
  return (
    <div className="notes-item">
      <span className="notes-tag">{tag}</span>
      <div>
        <p>{typeset(text)}</p>
        {children}
      </div>
    </div>
  )
}
