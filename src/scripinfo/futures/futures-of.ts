import { SqliteService } from '@/core/database'
import type { clsScripDetail } from '@/core/records'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { isRunning } from '@/scrips/public/scrip-names'
import { path } from '@/services/gateway'

/** "EQUITIES" → "FUTSTK", "OPTIDX" → "FUTIDX". The options on commodities are called after their futures: "OPTFUT". */
function futureInstrumentOf(instrumentName: string) {
  if (instrumentName === 'EQUITIES') return 'FUTSTK'
  return instrumentName === 'OPTFUT' ? 'FUTCOM' : `FUT${instrumentName.slice(3, 6)}`
}

const exchangeOf = (mappedSegment: Numeric) =>
  clsTradingMethod.getExchangeName(clsTradingMethod.GetMarketSegmentID(Number(mappedSegment)))

/** The futures on a scrip's symbol on its exchange, the nearest first, without calendar spreads. */
export async function futuresOf({ InstrumentName, symbol, scripDet }: clsScripDetail) {
  const sInstrumentName = futureInstrumentOf(InstrumentName)
  const viewAllowed = clsTradingMethod.getViewAllowedOptnChain(scripDet.MapMktSegId)
  const rows = await SqliteService.getScrips('getScripFromInstandExchange', {
    sInstrumentName,
    sSymbol: symbol,
    viewAllowed,
    urlpath: path`${sInstrumentName}/null/${symbol}/${viewAllowed}`,
  })
  const exchange = exchangeOf(scripDet.MapMktSegId)
  return rows
    .filter((row) => !row.nSpread && isRunning(row) && exchangeOf(row.nMarketSegmentId) === exchange)
    .sort((a, b) => Number(a.nExpiryDate) - Number(b.nExpiryDate))
}
