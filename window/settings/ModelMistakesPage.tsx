/*
 * Draws the literacy page: a heading, a note with measurements and a closing rule, then a link to
 * the page on the web. Two sources give the words: useGuideText for the keys listed in
 * modelMistakes.ts, useText for the labels around them. Dates are written in the language of the
 * interface, which also picks the web page.
 */
import { useId } from 'react'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import { useGuideText } from '../connect/guideText.ts'
import { Outside } from '../look/Outside.tsx'
import { PageHead } from '../look/Page.tsx'
import { Prose, typeset } from '../look/typeset.tsx'
import { currentLanguage, useText } from '../store/interfaceLanguage.ts'
import { LITERACY_KEYS, LITERACY_MEASUREMENTS, LITERACY_REVISION, literacyDay, literacySpan } from './modelMistakes.ts'
import './ModelMistakesPage.css'

/**
 * The last part of the path differs between languages, so each address is written out. A further
 * interface language needs an entry here.
 */
const PAGES = { fr: `${MAKER_SITE}/fr/maitrise-ia`, en: `${MAKER_SITE}/en/ai-literacy` }

export function LiteracyView() {
  const t = useText()
  const text = useGuideText()
  return (
    <div className="scroller">
      <div className="page literacy">
        <PageHead over={t('literacy.label')} title={text(LITERACY_KEYS.heading)} intro={text(LITERACY_KEYS.lede)} />
        <LiteracyNote />
        <Outside href={PAGES[currentLanguage()]}>{t('literacy.web', { site: new URL(MAKER_SITE).host })}</Outside>
      </div>
    </div>
  )
}

function LiteracyNote() {
  const t = useText()
  const text = useGuideText()
  // An id that is unique in the document; it ties the list of measurements to its heading for
  // screen readers.
  const measures = useId()
  const { from, through } = literacySpan()
  const day = (iso: string): string => literacyDay(iso, currentLanguage())
  // Each line of the text becomes a paragraph of its own: "A\nB" gives two. The paragraph's text
  // serves as its key, so no two lines within a passage should be the same.
  const passage = (key: string) =>
    text(key)
      .split('\n')
      .map((paragraph) => <Prose key={paragraph}>{paragraph}</Prose>)
  return (
    <article>
      <p className="literacy-revised second-line">
        {t('literacy.revised', { date: day(LITERACY_REVISION), from: day(from), through: day(through) })}
      </p>
      <h2 className="section-title">{text(LITERACY_KEYS.doesTitle)}</h2>
      {passage(LITERACY_KEYS.doesBody)}
      <h2 className="section-title" id={measures}>
        {text(LITERACY_KEYS.measures)}
      </h2>
      <ol aria-labelledby={measures}>
        {LITERACY_MEASUREMENTS.map(({ id, value, title, body }) => (
          <li key={id}>
            <p className="literacy-figure">{text(value)}</p>
            <div>
              <h3>{text(title)}</h3>
              <p>{typeset(text(body))}</p>
            </div>
          </li>
        ))}
      </ol>
      <h2 className="section-title">{text(LITERACY_KEYS.humanTitle)}</h2>
      {passage(LITERACY_KEYS.humanBody)}
      <Prose className="literacy-rule">{text(LITERACY_KEYS.rule)}</Prose>
    </article>
  )
}
