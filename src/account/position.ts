import { markRaw } from 'vue'
import { CommonMethods } from '@/core/common'
import { clsConstants as c, type Product } from '@/core/constants'
import { knows, type Known } from '@/core/kinds'
import { clsScripKey } from '@/core/records'
import { g } from '@/core/state'
import { hasExits } from '@/exchange/orders/products'
import { isPricedInRupees } from '@/exchange/orders/value'
import { getQtyLotCaption } from '@/exchange/quantities-and-prices'
import { clsTradingMethod } from '@/market'
import type { Numeric } from '@/market/figures/numbers'
import { hasContractSize } from '@/market/positions/mark-to-market'
import { segmentOfId } from '@/market/segments/segments'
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
  displayProductType: Product | ''
  show_net_price: Numeric | undefined
}

const vital = ['exchange', 'daily_or_expiry', 'market_lot', 'net_quantity'] as const

/** Enough is known of the position to close or convert it. What was paid for it doesn't matter there. */
export type OpenPosition = Known<Position, (typeof vital)[number]>
export const isKnownOpen = (row: Position): row is OpenPosition => knows(row, ...vital)

const valued = [
  ...vital,
  ...(['reference_rate', 'buy_quantity', 'sell_quantity', 'buy_value', 'sell_value'] as const),
] as const

/** A position that the gateway has described in full. No other is valued. */
export type WholePosition = Known<Position, (typeof valued)[number]>
export const isWhole = (row: Position): row is WholePosition => knows(row, ...valued)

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
    // A row that does not say where it belongs is in both: it must not vanish.
    daily: positions.filter((row) => row.daily_or_expiry !== 'EXPIRY'),
    expiry: positions.filter((row) => row.daily_or_expiry !== 'DAILY'),
  }
}

function completeRow(row: NetPositionRow, interopflag: 0 | 1): Position {
  const mktSegId = clsTradingMethod.getMktSegFromApiExchangeName(row.exchange)
  const preferred_mktSegId = clsTradingMethod.getMktSegFromApiExchangeName(row.preferred_exchange)
  const instrument = row.instrument.trim()
  const displayExchange = clsTradingMethod.getExchangeName(mktSegId)
  const groupedSegment = clsTradingMethod.getGroupedSegement(displayExchange, instrument)
  const isCombined = clsTradingMethod.checkIsCombined(mktSegId, groupedSegment)
  const trading = isCombined
    ? pairOf(row.preferred_exchange, preferred_mktSegId, row.preferred_scrip_token)
    : pairOf(row.exchange, mktSegId, row.scrip_token)
  const { expiry_date, option_type, strike_price, product_type } = row
  const hasSize = hasContractSize(trading.mappedSegment)
  const isForeign = hasSize && !isPricedInRupees({ InstrumentName: instrument, symbol: row.symbol })
  return {
    ...row,
    id: [interopflag, row.daily_or_expiry, trading.exchange, trading.token, product_type].join('|'),
    interopflag,
    instrument,
    // Where they don't count, their lack changes no figure.
    market_lot: row.market_lot ?? (hasSize ? undefined : 1),
    reference_rate: row.reference_rate ?? (isForeign ? undefined : 0),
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

/** The other name under which a segment may list a product. Only the ticket's `matchProduct` looks both ways. */
const otherNames = new Map<string, string>([
  [c.C_S_PRODUCTTYPE_DELIVERY_TEXT, c.C_S_PRODUCTTYPE_CARRYFORWARD_TEXT],
  [c.C_S_PRODUCTTYPE_INTRADAY_TEXT, c.C_S_PRODUCTTYPE_MARGIN_TEXT],
])

export const isSameProduct = (product: string, offered: string) =>
  offered === product || offered === otherNames.get(product)

const offeredNameOf = (product: Product | '', offered: Product[]) =>
  offered.length ? (offered.find((name) => isSameProduct(product, name)) ?? '') : product

export const modeOf = (position: Position): Mode =>
  position.daily_or_expiry === 'EXPIRY' ? 'expiry' : 'daily'

export const scripKeyOf = ({ trading }: Position) => new clsScripKey(trading.segment, trading.token)

export const eventsOf = ({ trading }: Position) =>
  g.EventListKeyValue.getItem(`${trading.mappedSegment}_${trading.token}`) ?? []

/** "NIFTY 25JAN2024 FUT" */
export const nameOf = ({ symbol, displayScripDesc }: Position) => `${symbol} ${displayScripDesc}`.trim()

export const mayConvert = (position: Position): position is OpenPosition =>
  isKnownOpen(position) &&
  position.net_quantity !== 0 &&
  knows(position, 'symbol', 'product_type') &&
  // A combined row is no scrip: its exchanges' own rows name theirs.
  (position.isCombined || knows(position, 'scrip_token')) &&
  !hasExits(position.product_type)

/**
 * Why an open position cannot be squared off, for the client; "" if it can. A share's order names its series; a contract
 * has none.
 */
export function obstacleToSquareOff(position: Position) {
  const { product_type, instrument } = position
  // Cover and bracket positions are closed through their orders.
  if (hasExits(product_type)) return 'To close this position, exit its order under Orders.'
  const isNamed = position.isCombined || /^(FUT|OPT)/.test(instrument) || knows(position, 'series')
  if (!isNamed || !mayConvert(position))
    return 'The broker has not sent all details of this position, so it cannot be squared off here.'
  const needsAuthorisation = !g.User.POAStatus && g.User.EdisForMTF
  return needsAuthorisation && product_type === c.C_S_PRODUCTTYPE_MTF_TEXT
    ? 'The depository has to release these shares first. To sell them, place a new order.'
    : ''
}

export const maySquareOff = (position: Position): position is OpenPosition =>
  position.net_quantity !== 0 && !obstacleToSquareOff(position)
