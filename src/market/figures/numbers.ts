/** Prices, quantities and codes come as numbers or, from the gateway and the feed, as texts. */
export type Numeric = number | string

/** The number that a value begins with: "100.50 " → 100.5. NaN when there is none. */
export const toNumber = (value: Numeric | null | undefined) =>
  typeof value === 'number' ? value : Number.parseFloat(value ?? '')

/** The whole number that a value begins with: "12.9" → 12. */
export const toWhole = (value: Numeric | null | undefined) => Math.trunc(toNumber(value))

/**
 * A value with a fixed number of decimals. `toFixed` rounds the exact value, half a unit away from zero; multiplying
 * first, as `Math.round(value * 100) / 100` does, would round an error of its own.
 */
export const toDecimals = (value: Numeric, decimals: number) => toNumber(value).toFixed(decimals)
