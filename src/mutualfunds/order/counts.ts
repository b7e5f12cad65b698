import type { Numeric } from '@/market/figures/numbers'

/**
 * Money is counted in paise and units in ten-thousandths, both as whole numbers, because multiples and sums of fractions
 * go wrong: 12.345 % 0.001 is not 0. What is no number counts as 0.
 */
function whole(value: Numeric | null | undefined, parts: number) {
  const amount = Number(value ?? 0)
  // 1.005 × 100 lies a hair below 100.5 in binary; fifteen digits bring it back before it is rounded.
  return Number.isFinite(amount) ? Math.round(Number((amount * parts).toPrecision(15))) : 0
}

export const toPaise = (rupees: Numeric | null | undefined) => whole(rupees, 100)
export const toUnitParts = (units: Numeric | null | undefined) => whole(units, 10_000)

/** 500000 → "5000.00" */
export const rupeesText = (paise: number) => (paise / 100).toFixed(2)
/** 125000 → "12.5000" */
export const unitsText = (parts: number) => (parts / 10_000).toFixed(4)

/** What units are worth, in rupees. Undefined while either is not known; a NAV of 0 says nothing. */
export const worthOf = (parts: number | undefined, nav: Numeric | undefined) =>
  parts === undefined || !Number(nav) ? undefined : (parts / 10_000) * Number(nav)

/** How many units an amount in paise buys, in ten-thousandths. */
export const partsFor = (paise: number, nav: Numeric | undefined) =>
  Number(nav) > 0 ? toUnitParts(paise / 100 / Number(nav)) : undefined
