import { SqliteService, type ScripRow } from '@/core/database'
import { clsTradingMethod } from '@/market'
import { isPastExpiry } from '@/market/scrips/contract-parts'
import { viewAllowed } from '@/scripmaster/public/find-scrips'
import { path } from '@/services/gateway'
import type { ChainSource } from '../public/chain-input'

const mayList = ({ segment, viewMask = viewAllowed() }: ChainSource) => (Number(viewMask) & segment) !== 0

/** The instrument name of the options on a share, or on the underlying of a contract: "FUTIDX" → "OPTIDX". */
function optionInstrumentOf(instrumentName: string) {
  if (instrumentName === 'EQUITIES') return 'OPTSTK'
  return instrumentName === 'FUTCOM' ? 'OPTFUT' : `OPT${instrumentName.slice(3, 6)}`
}

/** A master that was loaded yesterday, or a host that is open since then, still has what expired overnight. */
export const runningOf = (expiries: readonly string[]) => expiries.filter((expiry) => !isPastExpiry(expiry))

/** The running expiries of a source with the symbol of their options. Loaded ones are sorted, the host's keep their order. */
export async function findExpiries(source: ChainSource) {
  const { symbol, segment, expiries } = source
  if (!mayList(source)) return { symbol, expiries: [] }
  if (!('token' in expiries)) return { symbol, expiries: runningOf(expiries) }
  const sInstrumentName = optionInstrumentOf(expiries.instrumentName)
  const found = await SqliteService.getScrips('getDistinctExpirybyToken', {
    sInstrumentName,
    nAssetToken: expiries.token,
    viewAllowed: segment,
    urlpath: path`${expiries.token}/${sInstrumentName}/${segment}`,
  })
  const { getiOSDateTime } = clsTradingMethod
  return {
    // An index and its options have different symbols.
    symbol: found[0]?.sSymbol ?? symbol,
    expiries: runningOf(found.map(({ key }) => key)).sort((a, b) => getiOSDateTime(a) - getiOSDateTime(b)),
  }
}

/** The calls and puts of one expiry in one segment. The query also returns futures and spreads. */
export async function findOptions(symbol: string, segment: number, expiry: string) {
  const rows = await SqliteService.getScrips('getScripFromInstrumentAndExchange', {
    nExpiryDate1: expiry,
    sSymbol: symbol,
    viewAllowed: segment,
    urlpath: path`null/${expiry}/${symbol}/${segment}`,
  })
  const belongs = (row: ScripRow) =>
    Number(row.nMarketSegmentId) === segment && row.nExpiryDate1 === expiry.toUpperCase() && !row.nSpread
  return rows.filter((row) => belongs(row) && ['CE', 'PE'].includes(row.sOptionType))
}
