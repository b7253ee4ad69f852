import { TREATMENTS } from '../../core/models/treatments.ts'
import { typeset } from '../look/typeset.tsx'
import { useText } from '../store/interfaceLanguage.ts'
import { Block } from './Block.tsx'

/** What each treatment would send to a model, told before anything is connected. */
export function WhatWouldBeSent() {
  const t = useText()
  return (
    <Block title={t('connect.openrouter.sent.title')}>
      {TREATMENTS.map((treatment) => (
        <p key={treatment}>
          <strong>{t(`treatments.${treatment}.title`)}</strong> — {typeset(t(`treatments.${treatment}.sent`))}
        </p>
      ))}
      <p>{typeset(t('connect.openrouter.sent.never'))}</p>
    </Block>
  )
}
