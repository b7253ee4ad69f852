import { readName } from '../../../core/workbook/following/momentsInNames.ts'
import type { DeskState } from '../state.ts'

/** An earlier version took "CR-12" for the place of a list's actions. Those that are there keep their words. */
export function forgetMeetings(state: DeskState): void {
  state.folderLists = state.folderLists.map((list) => {
    const { place, ...others } = list
    const { text, doubt } = readName(place ?? '')
    // "13-24" may be flats.
    return text || doubt.length > 0 ? list : others
  })
}
