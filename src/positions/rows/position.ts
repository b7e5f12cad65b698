import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { getQtyLotCaption } from '@/exchange/quantities-and-prices'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/numbers'
import { segmentOfId } from '@/market/segments'
import type { NetPositionRow } from '@/services'

/** "Today's" and "Overall". */
export type Mode = 'daily' | 'expiry'

/** Where a position is quoted and traded: its own exchange, or the preferred one of a combined row. */
export interface TradingPair {
  /** The gateway's name of the segment. */
  exchange: string
  segment: number
  mappedSegment: number
  token: Numeric
}

/** A gateway row with its display fields. It never changes; what depends on the price is its `Valuation`. */
export interface Position extends NetPositionRow {
  /** The same in every load. */
  id: string
  /** 1 for a row of the view that nets the exchanges. */
  interopflag: 0 | 1
  mktSegId: number
  preferred_mktSegId: number
  trading: TradingPair
  displayExchange: string
  displayScripDesc: string
  groupedSegment: string
  isCombined: boolean
  qtyCaption: string
  /** The product under the name that its segment offers it; "" when the segment doesn't offer it. */
  displayProductType: string
  show_net_price: Numeric
  /** Set on a leg of a combined row: that row. */
  combined?: Position
}

export type Lists = Record<Mode, Position[]>

/** Completes the rows of a reply and splits them into the two lists, in the order of the reply. */
export function buildPositions(rows: readonly NetPositionRow[], interopflag: 0 | 1): Lists {
  const seen = new Map<string, number>()
  const positions = rows.map((row) => {
    const position = completeRow(row, interopflag)
    // The gateway does not promise one row per scrip and product, and a list needs distinct ids.
    const repeats = seen.get(position.id) ?? 0
    seen.set(position.id, repeats + 1)
    if (repeats) position.id += `|${repeats}`
    return markRaw(position)
  })
  return {
    daily: positions.filter((row) => row.daily_or_expiry === 'DAILY'),
    expiry: positions.filter((row) => row.daily_or_expiry === 'EXPIRY'),
  }
}

function completeRow(row: NetPositionRow, interopflag: 0 | 1): Position {
  const mktSegId = clsTradingMethod.getMktSegFromApiExchangeName(row.exchange)
  const preferred_mktSegId = clsTradingMethod.getMktSegFromApiExchangeName(row.preferred_exchange)
  const instrument = (row.instrument ?? '').trim()
  const displayExchange = clsTradingMethod.getExchangeName(mktSegId)
  const groupedSegment = clsTradingMethod.getGroupedSegement(displayExchange, instrument)
  const isCombined = clsTradingMethod.checkIsCombined(mktSegId, groupedSegment)
  const trading = isCombined
    ? pairOf(row.preferred_exchange, preferred_mktSegId, row.preferred_scrip_token)
    : pairOf(row.exchange, mktSegId, row.scrip_token)
  const { expiry_date, option_type, strike_price, product_type } = row
  return {
    ...row,
    id: [interopflag, row.daily_or_expiry, trading.exchange, trading.token, product_type].join('|'),
    interopflag,
    instrument,
    net_quantity: Number(row.net_quantity) || 0,
    mktSegId,
    preferred_mktSegId,
    trading,
    displayExchange,
    displayScripDesc: clsTradingMethod
      .formatScripDesc(expiry_date, instrument, option_type, strike_price, trading.segment)
      .trim(),
    groupedSegment,
    isCombined,
    qtyCaption: getQtyLotCaption(trading.segment),
    displayProductType: offeredNameOf(product_type, productsOf(trading)),
    show_net_price: CommonMethods.getNetPositionNetPrice(row),
  }
}

/** The mapped id comes from the segment table, because a scrip key has none for ICEX. */
const pairOf = (exchange: string, segment: number, token: Numeric): TradingPair => ({
  exchange,
  segment,
  mappedSegment: segmentOfId(segment)?.mappedId ?? -1,
  token,
})

export const productsOf = ({ exchange, segment }: TradingPair) =>
  g.ExchManager.populateProductTypes(exchange, segment, false)

/** The other name under which a segment may list a product. */
const otherNames = new Map<string, string>([
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT],
  [c.C_S_PRODUCTTYPE_INTRADAY_TEXT, c.C_S_PRODUCTTYPE_MARGIN_TEXT],
])

export const isSameProduct = (product: string, offered: string) =>
  offered === product || offered === otherNames.get(product)

const offeredNameOf = (product: string, offered: string[]) =>
  offered.length ? (offered.find((name) => isSameProduct(product, name)) ?? '') : product

export const modeOf = (position: Position): Mode =>
  position.daily_or_expiry === 'EXPIRY' ? 'expiry' : 'daily'

export const scripKeyOf = ({ trading }: Position) => new clsScripKey(trading.segment, trading.token)

export const eventsOf = ({ trading }: Position) =>
  g.EventListKeyValue.getItem(`${trading.mappedSegment}_${trading.token}`) ?? []

/** "NIFTY 25JAN2024 FUT" */
export const nameOf = ({ symbol, displayScripDesc }: Position) => `${symbol} ${displayScripDesc}`.trim()

/** Cover and bracket positions are closed through their orders. */
export const productsWithExits: readonly string[] = [
  c.C_S_PRODUCTTYPE_MP_TEXT,
  c.C_S_PRODUCTTYPE_BRACKET_ORDER_TXT,
]

export const mayConvert = ({ net_quantity, product_type }: Position) =>
  net_quantity !== 0 && !productsWithExits.includes(product_type)

/** Selling funded shares can need the depository's authorisation, which a square-off does not ask for. */
export function maySquareOff(position: Position) {
  const needsAuthorisation = !g.User.POAStatus && g.User.EdisForMTF
  return mayConvert(position) && !(needsAuthorisation && position.product_type === c.C_S_PRODUCTTYPE_MTF_TEXT)
}
