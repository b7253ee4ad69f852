import { common } from './common.ts'
import { connect } from './connect.ts'
import { consent } from './consent.ts'
import { dossier } from './dossier.ts'
import { failure } from './failure.ts'
import { firstSteps } from './firstSteps.ts'
import { inbox } from './inbox.ts'
import { journal } from './journal.ts'
import { labels } from './labels.ts'
import { language } from './language.ts'
import { lifecycle } from './lifecycle.ts'
import { literacy } from './literacy.ts'
import { main } from './main.ts'
import { notes } from './notes.ts'
import { register } from './register.ts'
import { report } from './report.ts'
import { settings } from './settings.ts'
import { shell } from './shell.ts'
import { site } from './site.ts'
import { store } from './store.ts'
import { terms } from './terms.ts'
import { treatments } from './treatments.ts'
import { tutorial } from './tutorial.ts'
import type { Pair } from './pair.ts'

/** Every text of the interface, by its namespace. */
export const catalogue = {
  common,
  language,
  labels,
  main,
  shell,
  store,
  dossier,
  register,
  journal,
  site,
  firstSteps,
  lifecycle,
  inbox,
  notes,
  report,
  terms,
  consent,
  settings,
  treatments,
  connect,
  literacy,
  tutorial,
  failure,
}

type Named<Namespace extends string, Part> = { [Key in keyof Part & string as `${Namespace}.${Key}`]: Part[Key] }

/** The same texts by their full key: `lifecycle.errors.busy`. */
export type Texts = Named<'common', typeof common> &
  Named<'language', typeof language> &
  Named<'labels', typeof labels> &
  Named<'main', typeof main> &
  Named<'shell', typeof shell> &
  Named<'store', typeof store> &
  Named<'dossier', typeof dossier> &
  Named<'register', typeof register> &
  Named<'journal', typeof journal> &
  Named<'site', typeof site> &
  Named<'firstSteps', typeof firstSteps> &
  Named<'lifecycle', typeof lifecycle> &
  Named<'inbox', typeof inbox> &
  Named<'notes', typeof notes> &
  Named<'report', typeof report> &
  Named<'terms', typeof terms> &
  Named<'consent', typeof consent> &
  Named<'settings', typeof settings> &
  Named<'treatments', typeof treatments> &
  Named<'connect', typeof connect> &
  Named<'literacy', typeof literacy> &
  Named<'tutorial', typeof tutorial> &
  Named<'failure', typeof failure>

const flat = new Map<string, Pair>()
for (const [namespace, part] of Object.entries(catalogue)) {
  for (const [key, pair] of Object.entries(part)) flat.set(`${namespace}.${key}`, pair as Pair)
}

export function pairOf(key: string): Pair | undefined {
  return flat.get(key)
}
