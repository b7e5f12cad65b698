import type { Numeric } from '@/market/figures/numbers'

/**
 * Units as whole ten-thousandths, as money is counted in paise: multiples and sums of fractions go wrong, 12.345 % 0.001
 * is not 0. What is no number counts as 0.
 */
export function toUnitParts(units: Numeric | undefined) {
  const count = Number(units ?? 0)
  // Binary fractions lie a hair beside the decimal ones; fifteen digits bring them back before they are rounded.
  return Number.isFinite(count) ? Math.round(Number((count * 10_000).toPrecision(15))) : 0
}

/** 125000 → "12.5000" */
export const unitsText = (parts: number) => (parts / 10_000).toFixed(4)

/** What units are worth, in rupees. Undefined while either is not known; a NAV of 0 says nothing. */
export const worthOf = (parts: number | undefined, nav: Numeric | undefined) =>
  parts === undefined || !Number(nav) ? undefined : (parts / 10_000) * Number(nav)

/** How many units an amount in paise buys, in ten-thousandths. */
export const partsFor = (paise: number, nav: Numeric | undefined) =>
  Number(nav) > 0 ? toUnitParts(paise / 100 / Number(nav)) : undefined
