import { isWhole, modeOf, type Position, type WholePosition } from './position'
import { findIn, listsOf, type Book } from './read-positions'

/** The part of a position that lies on one exchange, where it is closed or converted. */
export interface Leg extends WholePosition {
  /** How much of it can be closed or converted, with its sign. The other figures are those of the whole row. */
  open_quantity: number
  /** The combined row that it belongs to. */
  combined?: Position
}

const isSame = (a: Position, b: Position) =>
  a.trading.exchange === b.trading.exchange &&
  String(a.trading.token) === String(b.trading.token) &&
  a.product_type === b.product_type

const isPartOf = (row: Position, combined: Position) =>
  row.preferred_mktSegId === combined.preferred_mktSegId &&
  row.product_type === combined.product_type &&
  String(row.preferred_scrip_token) === String(combined.preferred_scrip_token)

/** As much of a quantity as `limit` has on the same side. */
const within = (quantity: number, limit: number) =>
  Math.sign(quantity) === Math.sign(limit)
    ? Math.sign(quantity) * Math.min(Math.abs(quantity), Math.abs(limit))
    : 0

/**
 * How much of a position is open, with its sign. "Today's" lists what was sold today as short, even when it only closed
 * what was bought before. Closing such a row would open a position, so never more than "Overall" counts. Nor does a row
 * of one exchange count for more than is open on both, where the broker nets them.
 */
export function openPartOf(position: Position, book: Book | undefined): number {
  const { net_quantity } = position
  // Its other figures don't count here: a combined row that lacks one must not keep its exchanges from being closed.
  if (!book || net_quantity === undefined) return 0
  const mode = modeOf(position)
  const netted = position.interopflag
    ? undefined
    : book.interop?.[mode].find((row) => row.isCombined && isPartOf(position, row))
  const open = netted ? within(net_quantity, openPartOf(netted, book)) : net_quantity
  if (mode === 'expiry') return open
  const overall = (listsOf(position, book)?.expiry ?? [])
    .filter((row) => isSame(row, position))
    // With an unknown part nothing is known to be open.
    .reduce((sum, row) => sum + (row.net_quantity ?? NaN), 0)
  return within(open, overall)
}

/**
 * Returns copies of the per-exchange rows on which a position is closed or converted. Their open quantities add up to
 * the position's; when no such rows are found there are no legs. A plain row is its own leg.
 */
export function legsOf(position: Position, book: Book): Leg[] {
  const open = openPartOf(position, book)
  if (!open || !isWhole(position)) return []
  if (!position.isCombined) return [{ ...position, open_quantity: open }]

  const { net_quantity, buy_value, sell_value, net_price } = position
  const rows = book.ordinary[modeOf(position)]
    .filter(isWhole)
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
function spread(open: number, rows: readonly WholePosition[], book: Book) {
  const parts = new Map<WholePosition, number>()
  const openOn = (row: WholePosition) => Math.abs(openPartOf(row, book))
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
