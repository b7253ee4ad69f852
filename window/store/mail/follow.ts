import { bridge } from '../bridge.ts'
import { knownSenders } from '../register/stakeholders.ts'
import { entryOf } from '../site/entry.ts'
import { getState } from '../state.ts'

let followedFor = ''

/** Has the open site's mail fetched at once, and by itself from then on. */
export function followMail(): Promise<boolean> {
  const senders = knownSenders(getState())
  followedFor = senders.join()
  return bridge().trackMail(getState().site.id, senders)
}

export function followNoMail(): void {
  void bridge().trackMail(null, [])
}

/** The follow knows the senders of the moment at which it began. The dossier may have learnt others since. */
export function followNewSenders(): void {
  const state = getState()
  const link = entryOf(state)?.mail
  if (link?.inbox && !state.frozen && knownSenders(state).join() !== followedFor) void followMail()
}
