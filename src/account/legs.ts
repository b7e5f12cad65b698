import { isKnownOpen, mayConvert, modeOf, type OpenPosition, type Position } from './position'
import { findIn, listsOf, type Book } from './read-positions'

/** The part of a position that lies on one exchange, where it is closed or converted. */
export interface Leg extends OpenPosition {
  /** How much of it can be closed or converted, with its sign. The other figures are those of the whole row. */
  open_quantity: number
  /** The combined row that it belongs to. */
  combined?: Position
}

const isPartOf = (row: Position, combined: Position) =>
  row.preferred_mktSegId === combined.preferred_mktSegId &&
  row.product_type === combined.product_type &&
  String(row.preferred_scrip_token) === String(combined.preferred_scrip_token)

/**
 * Whether two rows of one view are about the same position. A gateway may combine only what lies on two exchanges: what
 * was traded on one today is then a part of the combined row under "Overall".
 */
const isSame = (a: Position, b: Position) =>
  a.isCombined || b.isCombined
    ? isPartOf(a, b)
    : a.trading.exchange === b.trading.exchange &&
      String(a.trading.token) === String(b.trading.token) &&
      a.product_type === b.product_type

/** As much of a quantity as `limit` has on the same side. */
const within = (quantity: number, limit: number) =>
  Math.sign(quantity) === Math.sign(limit)
    ? Math.sign(quantity) * Math.min(Math.abs(quantity), Math.abs(limit))
    : 0

/**
 * What is open on all exchanges together, for a row of one of them. A gateway may leave out a combined row that is flat:
 * the rows of the exchanges tell it then. What the broker doesn't net is listed for each exchange in the netted view too.
 */
function openOnAll(position: Position, quantity: number, book: Book): number {
  const { mktSegId, preferred_mktSegId, preferred_scrip_token } = position
  const mode = modeOf(position)
  const netted = book.interop?.[mode]
  const combined = netted?.find((row) => row.isCombined && isPartOf(position, row))
  if (combined) return openPartOf(combined, book)
  // What is never combined, such as a commodity, need not name a preferred listing.
  const isNamed = preferred_mktSegId > 0 && !['', '0'].includes(String(preferred_scrip_token))
  if (!netted || !isNamed || netted.some((row) => isSame(row, position))) return quantity
  return book.ordinary[mode]
    .filter((row) => row.mktSegId !== mktSegId && isPartOf(row, position))
    .reduce((sum, row) => sum + (row.net_quantity ?? NaN), quantity)
}

/** A row's quantity, or as much of it as is open on all exchanges together; NaN when it is unknown. */
function nettedQuantityOf(row: Position, book: Book): number {
  const { net_quantity, interopflag } = row
  if (net_quantity === undefined) return NaN
  return interopflag ? net_quantity : within(net_quantity, openOnAll(row, net_quantity, book))
}

/**
 * How much of a position is open, with its sign. "Today's" lists what was sold today as short, even when it only closed
 * what was bought before. Closing such a row would open a position, so never more than "Overall" counts. Nor does a row
 * of one exchange count for more than is open on both, where the broker nets them.
 */
export function openPartOf(position: Position, book: Book | undefined): number {
  // Its other figures don't count here: a combined row that lacks one must not keep its exchanges from being closed.
  if (!book || position.net_quantity === undefined) return 0
  const open = nettedQuantityOf(position, book)
  if (modeOf(position) === 'expiry') return open
  const overall = (listsOf(position, book)?.expiry ?? [])
    .filter((row) => isSame(row, position))
    // With an unknown part nothing is known to be open.
    .reduce((sum, row) => sum + nettedQuantityOf(row, book), 0)
  return within(open, overall)
}

/**
 * Returns copies of the per-exchange rows on which a position is closed or converted. Their open quantities add up to
 * the position's; when no such rows are found there are no legs. A plain row is its own leg.
 */
export function legsOf(position: Position, book: Book): Leg[] {
  const open = openPartOf(position, book)
  if (!open || !isKnownOpen(position)) return []
  if (!position.isCombined) return [{ ...position, open_quantity: open }]

  const { net_quantity, buy_value, sell_value, net_price } = position
  const rows = book.ordinary[modeOf(position)]
    .filter(mayConvert)
    .filter((row) => row.net_quantity !== 0 && isPartOf(row, position))
  const total = rows.reduce((sum, row) => sum + row.net_quantity, 0)
  if (rows.length > 2 || total !== net_quantity) return []

  const onItsSide = rows.filter((row) => Math.sign(row.net_quantity) === Math.sign(net_quantity))
  if (onItsSide.length < rows.length) {
    // One exchange is long and the other short, so only the difference is open.
    const values = { net_quantity, buy_value, sell_value, net_price }
    return [{ ...onItsSide[0]!, ...values, open_quantity: open, combined: position }]
  }
  const parts = spread(open, rows, book)
  return rows.flatMap((row) => {
    const open_quantity = parts.get(row)
    return open_quantity ? [{ ...row, open_quantity, combined: position }] : []
  })
}

/** Takes an open quantity first from the exchange that has most of it. */
function spread(open: number, rows: readonly OpenPosition[], book: Book) {
  const parts = new Map<OpenPosition, number>()
  const openOn = (row: OpenPosition) => Math.abs(openPartOf(row, book))
  let rest = Math.abs(open)
  for (const row of rows.toSorted((a, b) => openOn(b) - openOn(a))) {
    const part = Math.min(rest, Math.abs(row.net_quantity))
    parts.set(row, Math.sign(open) * part)
    rest -= part
  }
  return parts
}

/**
 * A leg as it stands in a later load, if any of it is open. A combined row is split into legs again, because a trade on
 * the other exchange closes it without touching this leg's own row.
 */
export function legNow(leg: Leg, book: Book) {
  const position = findIn(book, leg.combined ?? leg)
  return position && legsOf(position, book).find(({ id }) => id === leg.id)
}

/** A leg as if no more than this were open: what a form rests on that closes or converts a part of it. */
export const partOf = (leg: Leg, quantity: number): Leg => ({
  ...leg,
  open_quantity: Math.sign(leg.open_quantity) * quantity,
})

/** Whether a later load still has all that is open of a leg, or of its part, on the same side. */
export function isStillOpen(leg: Leg, book: Book) {
  const now = legNow(leg, book)
  return !!now && now.open_quantity / leg.open_quantity >= 1
}
