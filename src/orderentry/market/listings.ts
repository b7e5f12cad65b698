import { CommonMethods } from '@/core/common'
import { SqliteService } from '@/core/database'
import type { clsScripDetail, clsUser, ScripMasterRow } from '@/core/records'
import { g } from '@/core/state'
import { given } from '@/market/scrips/contract-parts'
import { keyOfScrip, lookUpScrips } from '@/services/scrips'
import { isCashScrip } from '@/services/scrips/information'

/** What makes two listings the same security; "" when that cannot be told. A symbol alone says too little. */
function identityOf(scrip: clsScripDetail) {
  if (isCashScrip(scrip)) return given(scrip.ISIN)
  const expiry = given(scrip.ExpiryDate).toUpperCase()
  if (!expiry || Number(scrip.Spread)) return ''
  const strike = Number(given(scrip.StrikePrice))
  return [scrip.InstrumentName, scrip.symbol, expiry, strike, given(scrip.OptionType)].join('|')
}

function queryFor(scrip: clsScripDetail) {
  const { ISIN, symbol, InstrumentName } = scrip
  if (isCashScrip(scrip))
    return SqliteService.getScrips('getScripbyISIN', { sISINCode: ISIN, reqbody: { isin: [ISIN] } })
  return SqliteService.getScrips('getScripFromInstrumentAndExchange', {
    sInstrumentName: InstrumentName,
    sSymbol: symbol,
    urlpath: [InstrumentName.toUpperCase(), 'null', symbol].map(encodeURIComponent).join('/'),
  })
}

/** The scrip first, then the first listing on each other exchange where the user may trade. */
function offered(scrip: clsScripDetail, others: clsScripDetail[]) {
  const byExchange = new Map([[scrip.ExchangeName, scrip]])
  for (const other of others)
    if (!byExchange.has(other.ExchangeName) && CommonMethods.isLoginAllowed(other.scripDet.MktSegId))
      byExchange.set(other.ExchangeName, other)
  return [...byExchange.values()]
}

const detailOf = (row: ScripMasterRow) => CommonMethods.getScripObject(row).scripDetail

/** The rows by build of the scrip master and identity. They last as long as the login. */
const found = new WeakMap<clsUser, Map<string, ScripMasterRow[]>>()

/** The listings of a scrip's security. After a failed query that is the scrip alone. */
export async function getExchangeList(scrip: clsScripDetail) {
  const identity = identityOf(scrip)
  if (!identity) return [scrip]
  const known = found.get(g.User) ?? new Map<string, ScripMasterRow[]>()
  found.set(g.User, known)
  const key = `${g.dbBuildVersion}|${identity}`
  const rows =
    known.get(key) ??
    (await queryFor(scrip).catch(() => [])).filter((row) => identityOf(detailOf(row)) === identity)
  if (rows.length) known.set(key, rows)
  return offered(scrip, rows.map(detailOf))
}

/** The other listings that a holding names in `segmentsAllowed`: "8:500325,16384:2885". */
export const otherPairsOf = (scrip: clsScripDetail, segmentsAllowed: string) =>
  segmentsAllowed
    .split(',')
    .map((pair) => pair.trim().split(':'))
    .filter((pair) => pair.length === 2 && pair.join('_') !== keyOfScrip(scrip))
    .map(([nMarketSegmentId = '', nToken = '']) => ({ nMarketSegmentId, nToken }))

/** The listings of a holding by their tokens. Rejects when they cannot be looked up. */
export async function fillExchangeSegments(scrip: clsScripDetail, segmentsAllowed: string) {
  const others = await lookUpScrips(otherPairsOf(scrip, segmentsAllowed))
  return offered(scrip, others.filter(isCashScrip))
}
