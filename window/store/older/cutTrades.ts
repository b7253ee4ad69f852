import { tradeCodeOf } from '../../../core/register/trades.ts'
import type { DeskState } from '../state.ts'

/** Earlier versions cut what a list calls a trade after six letters, "GROS Œ", also where that trade has a code. */
export function codeTrades(state: DeskState): void {
  const coded = <Of extends { tradeCode: string }>(some: Of[]): Of[] => {
    const isCut = ({ tradeCode }: Of) => tradeCode.length === 6 && tradeCodeOf(tradeCode) !== tradeCode
    return some.some(isCut)
      ? some.map((one) => (isCut(one) ? { ...one, tradeCode: tradeCodeOf(one.tradeCode) } : one))
      : some
  }
  state.actions = coded(state.actions)
  state.stakeholders = coded(state.stakeholders)
}
