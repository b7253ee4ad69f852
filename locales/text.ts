import { pairOf, type Texts } from './catalogue.ts'
import type { Names } from './pair.ts'

export type Language = 'fr' | 'en'

type Plain<Key> = Key extends `${infer Base}_one` | `${infer Base}_other` ? Base : Key

/** Every key that can be asked for; a plural pair `x_one` and `x_other` is asked for as `x`, with its `count`. */
export type TextKey = Plain<keyof Texts>

type Values<Key extends string> = Key extends keyof Texts
  ? Names<Texts[Key][0]>
  : `${Key}_other` extends keyof Texts
    ? 'count' | Names<Texts[`${Key}_other`][0]>
    : never

export type TextValues<Key extends string> = [Values<Key>] extends [never]
  ? []
  : [values: Record<Values<Key>, string | number>]

/** A translator bound to one language, or to one that is looked up at each call. */
export type Translate = <Key extends TextKey>(key: Key, ...values: TextValues<Key>) => string

export function translator(language: Language | (() => Language)): Translate {
  return (key, ...[values]) => textOf(key, typeof language === 'function' ? language() : language, values)
}

const plurals = { fr: new Intl.PluralRules('fr'), en: new Intl.PluralRules('en') }

/** The text of any key, for callers whose key is only known at run time. An unknown key comes back as it is. */
export function textOf(key: string, language: Language, values: Record<string, string | number> = {}): string {
  let pair = pairOf(key)
  if (!pair && 'count' in values) {
    const one = plurals[language].select(Number(values.count)) === 'one'
    pair = pairOf(`${key}${one ? '_one' : '_other'}`)
  }
  if (!pair) return key
  return filled(pair[language === 'en' ? 1 : 0], values)
}

export function filled(text: string, values: Record<string, string | number>): string {
  return text.replace(/\{\{(\w+)\}\}/g, (mark, name: string) => (name in values ? String(values[name]) : mark))
}
