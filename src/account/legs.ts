import { isWhole, modeOf, type Position, type WholePosition } from './position'
import { findIn, type Book } from './read-positions'

/**
 * Returns copies of the per-exchange rows on which a position is closed or converted. Their quantities add up to the
 * position's; when no such rows are found there are no legs. A plain row is its own leg.
 */
export function legsOf(position: Position, ordinary: readonly Position[]): WholePosition[] {
  if (!isWhole(position)) return []
  const { net_quantity, buy_value, sell_value, net_price } = position
  if (!net_quantity) return []
  if (!position.isCombined) return [{ ...position }]

  const candidates = ordinary
    .filter(isWhole)
    .filter(
      (row) =>
        row.net_quantity !== 0 &&
        row.preferred_mktSegId === position.preferred_mktSegId &&
        row.product_type === position.product_type &&
        String(row.preferred_scrip_token) === String(position.preferred_scrip_token),
    )
  const total = candidates.reduce((sum, row) => sum + row.net_quantity, 0)
  if (candidates.length > 2 || total !== net_quantity) return []

  const onItsSide = candidates.filter((row) => Math.sign(row.net_quantity) === Math.sign(net_quantity))
  if (onItsSide.length === candidates.length) return candidates.map((row) => ({ ...row, combined: position }))
  // One exchange is long and the other short, so only the difference is open.
  return [{ ...onItsSide[0]!, net_quantity, buy_value, sell_value, net_price, combined: position }]
}

/**
 * Whether a later load still has the whole of a leg, on the same side. A combined row is split into legs again,
 * because a trade on the other exchange closes it without touching this leg's own row.
 */
export function isStillOpen(leg: WholePosition, book: Book) {
  const position = findIn(book, leg.combined ?? leg)
  const now = position && legsOf(position, book.ordinary[modeOf(leg)]).find(({ id }) => id === leg.id)
  return !!now && now.net_quantity / leg.net_quantity >= 1
}
