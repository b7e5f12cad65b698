import { noFigure, toPaise } from './money'
import type { Numeric } from './numbers'
import { formatNumber } from './rupees'

export { noFigure }

const isKnown = (value: number | undefined): value is number => Number.isFinite(value)

/** An amount of money: 1234.5 → "1,234.50" */
export function amountText(rupees: Numeric | undefined) {
  const paise = rupees === Infinity || rupees === -Infinity ? NaN : toPaise(rupees)
  return isKnown(paise) ? formatNumber(paise / 100, 2) : noFigure
}

/** The sign of the figure as it is shown: none for what rounds to zero. */
const signOf = (value: number) => (value >= 0.005 ? '+' : value <= -0.005 ? '-' : '')

/** A profit or a change: 1234.5 → "+1,234.50" */
export const signedText = (value: number | undefined) =>
  isKnown(value) ? signOf(value) + amountText(Math.abs(value)) : noFigure

/** 1.25 → "(+1.25%)" */
export const percentText = (value: number | undefined) => (isKnown(value) ? `(${signedText(value)}%)` : '')

/** 1234.5 → "₹1,234.50" */
export const rupeeText = (
  value: number | undefined,
  format: (value: number | undefined) => string = amountText,
) => (isKnown(value) ? `₹${format(value)}` : noFigure)

/** The colour class of a profit or loss. Zero has none, unless the list counts it as a loss. */
export function trendOf(value: number | undefined, zeroIsLoss = false) {
  if (!isKnown(value)) return ''
  return value > 0 ? 'color-positive' : value < 0 || zeroIsLoss ? 'color-negative' : ''
}
