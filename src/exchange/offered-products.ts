import { clsConstants as c } from '@/core/constants'
import { Dictionary } from '@/core/dictionary'
import type { ProductGrant } from '@/core/records'
import { g } from '@/core/state'
import { clsTradingMethod } from '@/market'
import { shareSegments } from '@/market/segments/segments'

/**
 * The products that a client may choose in each segment: "DELIVERY$INTRADAY$MTF" by segment id. The login brings
 * them as one list for all segments; older back offices send a record for each.
 */
export function grantedProducts() {
  const master = new Dictionary<string>()
  const granted = g.User.OEProductString ?? []
  const texts = granted.filter((product) => typeof product === 'string')
  for (const name of texts.length ? g.User.exchangesList : []) {
    const segment = clsTradingMethod.getMktSegFromApiExchangeName(name)
    master.Add(segment, joined(productsOf(segment, texts)))
  }
  for (const grant of granted) {
    if (typeof grant !== 'string') master.Add(...inSequence(grant))
  }
  return master
}

/** What takes the place of a product that only shares have; "" for nothing. */
const forContracts = new Map<string, string>([
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT],
  [c.C_S_PRODUCTTYPE_SIP_TXT, ''],
  [c.C_S_PRODUCTTYPE_MTF_TEXT, ''],
  [c.C_S_PRODUCTTYPE_PTST_TEXT, ''],
  [c.C_S_PRODUCTTYPE_PTST_MAIN_TEXT, ''],
])
/** Brokers with names of their own for products know intraday trades in shares under this one. */
const forNamedShares = new Map<string, string>([
  [c.C_S_PRODUCTTYPE_INTRADAY_TEXT, c.C_S_PRODUCTTYPE_MARGIN_TEXT],
])

function productsOf(segment: number, granted: string[]) {
  const hasOwnNames = g.User.dynamicproductTypes?.length > 0
  const replaced = !shareSegments.includes(segment) ? forContracts : hasOwnNames ? forNamedShares : undefined
  return granted.map((product) => replaced?.get(product) ?? product)
}

/** Each product once. */
const joined = (products: string[]) => [...new Set(products.filter(Boolean))].join(c.C_S_RECORD_DELIMITER)

/** The products of a record in the sequence that the broker has set for the exchange, if any. */
function inSequence({ nMarketSegmentId, sProductType }: ProductGrant): [segment: number, products: string] {
  const segment = clsTradingMethod.GetMarketSegmentID(nMarketSegmentId)
  const exchange = String(getExchangeIdforWebAdmin(segment))
  const sequence = g.lstProductTypeSequence.filter(({ nExchangeId }) => String(nExchangeId) === exchange)
  if (!sequence.length) return [segment, sProductType]

  const granted = sProductType.split(c.C_S_RECORD_DELIMITER)
  const isGranted = (beginning: string) =>
    granted.some((product) => product.startsWith(beginning) && !product.startsWith(cover))
  const products = sequence
    .filter(({ sDefaultProductType }) => isGranted(sDefaultProductType))
    .map(({ sProductType }) => sProductType)
  return [segment, joined([...products, ...[cover, bracket].filter((product) => granted.includes(product))])]
}
const cover: string = c.C_S_PRODUCTTYPE_MP_TEXT
const bracket: string = c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT

/** The exchange of a segment in the numbering of the broker's administration. */
const administrationIds = new Map<number, number>([
  [c.C_V_BSE_CASH, 2],
  [c.C_V_MSX_FIM, 2],
  [c.C_V_NSE_DERIVATIVES, 3],
  [c.C_V_MCX_SPOT, 5],
  [c.C_V_UCX_SPOT, 5],
  [c.C_V_UCX_DERIVATIVES, 5],
  [c.C_V_NCDEX_DERIVATIVES, 6],
  [c.C_V_NCDEX_SPOT, 6],
  [c.C_V_MSX_FAO, 7],
  [c.C_V_MSX_SPOT, 7],
  [c.C_V_NSX_SPOT, 7],
  [c.C_V_NSX_DERIVATIVES, 7],
  [c.C_V_BSECDX_SPOT, 7],
  [c.C_V_BSECDX_DERIVATIVES, 7],
  [c.C_V_MSX_CASH, 9],
  [c.C_V_NMCE_DERIVATIVES, 10],
])
/** Segments without an entry have the same number there. */
export const getExchangeIdforWebAdmin = (segment: number) => administrationIds.get(segment) ?? segment
