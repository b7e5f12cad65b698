import { ParamService } from '@/core/browser'
import type { OptionAggregation, OptionExpiryRow } from '@/core/database'
import { clsTradingMethod } from '@/market'
import { go } from '@/ui/stack'

type Found = OptionExpiryRow[] | { aggregations: OptionAggregation[] }

/** The option chains that a text finds, as the phone or the gateway gives them, those of the text's own symbol first. */
export function optionChains(found: Found, text: string): OptionExpiryRow[] {
  const [word = ''] = text.toUpperCase().split(' ')
  const distance = ({ sSymbol }: OptionExpiryRow) =>
    sSymbol.startsWith(word) ? 0 : word.startsWith(sSymbol) ? 1 : 2
  if (Array.isArray(found)) return [...found].sort((a, b) => distance(a) - distance(b))
  return found.aggregations
    .map(({ key: { symbol, exchange, desc }, optexp }) => ({
      ...{ sSymbol: symbol, sExchange: exchange, sDesc: desc },
      expryDates: [...optexp.buckets].sort(
        (a, b) => clsTradingMethod.getiOSDateTime(a.key) - clsTradingMethod.getiOSDateTime(b.key),
      ),
    }))
    .sort((a, b) => a.sSymbol.localeCompare(b.sSymbol))
}

/** Opens an underlying's option chain at one of its expiries. */
export function openOptionChain(
  { sSymbol, sExchange, expryDates }: OptionExpiryRow,
  index: number,
  picks: object,
) {
  ParamService.myParam = {
    selectContractForOption: { sSymbol: sSymbol.toUpperCase(), sExchange: sExchange.toUpperCase() },
    distinctOptExpiryDate: expryDates.map(({ key }) => key),
    selectedIdxOptnChain: index,
    ...picks,
  }
  go('option-chain')
}
