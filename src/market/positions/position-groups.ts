import { clsConstants as c } from '@/core/constants'
import type { Numeric } from '../figures/numbers'

/** Position rows that the clearing corporations net across exchanges, and the group that each is shown in. */
const combined = [
  { id: c.C_V_COMBINED_CASH, exchange: c.C_S_COMBINED_CASH, group: c.C_S_CONST_COMBINED_EQ },
  { id: c.C_V_COMBINED_FNO, exchange: c.C_S_COMBINED_FNO, group: c.C_S_CONST_COMBINED_DERV },
  { id: c.C_V_COMBINED_CDS, exchange: c.C_S_COMBINED_CDS, group: c.C_S_CONST_COMBINED_CUR },
]

/** True for a combined row: its segment and its group belong together. */
export const checkIsCombined = (segment: Numeric, group: string) =>
  combined.some((row) => row.id === Number(segment) && row.group === group)

/** Exchanges that deal in one kind of goods. The scrip master writes two of them without the blank. */
const groups = new Map<string, string>([
  ...combined.map(({ exchange, group }) => [exchange, group] as const),
  [c.C_S_NSX_EXCHANGE_TEXT, c.CONST_CURR],
  [c.C_S_BSECDX_EXCHANGE_TEXT, c.CONST_CURR],
  [c.C_S_MCX_EXCHANGE_TEXT, c.CONST_COMMODITY],
  [c.C_S_NCDEX_EXCHANGE_TEXT, c.CONST_COMMODITY],
  [c.C_S_ICEX_EXCHANGE_TEXT, c.CONST_COMMODITY],
  ['', c.CONST_COMMODITY], // ICEX is shown without a name.
  [c.C_S_NSE_COMM_DESC, c.CONST_COMMODITY],
  ['NSECOMM', c.CONST_COMMODITY],
  [c.C_S_BSE_COMM_DESC, c.CONST_COMMODITY],
  ['BSECOMM', c.CONST_COMMODITY],
])

/**
 * Under which group a position or scrip is filtered, totalled and remembered: "Equity", "Equity FAO", "Currency",
 * "Commodity", or that of a combined row. `exchange` is the text beside the scrip or the scrip master's `sExchange`.
 */
export function getGroupedSegement(exchange: string, instrument: string) {
  const [name, kind] = [exchange.trim(), (instrument ?? '').trim()]
  return groups.get(name) ?? (stockExchanges.includes(name) ? groupOfShares(kind) : groupOfInstrument(kind))
}

/** Their markets for currencies and commodities go by other names. */
const stockExchanges: string[] = [c.C_S_NSE_EXCHANGE_TEXT, c.C_S_BSE_EXCHANGE_TEXT]

const groupOfShares = (instrument: string) => (/^(FUT|OPT)/.test(instrument) ? c.CONST_EQFAO : c.CONST_EQUITY)

function groupOfInstrument(instrument: string) {
  if (/CUR|IR[CDFT]$|INT$/.test(instrument)) return c.CONST_CURR
  return /COM|SPT|OPTFUT|SPOT/.test(instrument) ? c.CONST_COMMODITY : groupOfShares(instrument)
}
