import { bridge } from '../store/bridge.ts'
import { isTutorial } from '../store/site/catalogEntry.ts'
import { getState } from '../store/state.ts'
import { show } from './openScreen.ts'

/** Whoever has no site of their own yet begins with the tutorial. */
export function chooseFirstView(): void {
  const state = getState()
  if (bridge().native && (isTutorial(state) || state.catalog.every((entry) => entry.demo))) show('tutorial')
}
