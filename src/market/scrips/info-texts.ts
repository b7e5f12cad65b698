import { toDecimals, type Numeric } from '../figures/numbers'
import { convertToDate } from '../second-counts'

/** A field of the gateway's record of an instrument. */
export type Value = Numeric | null | undefined

export const isKnown = (value: Value) => value != null && value !== ''

// Prices come in paise, percentages in hundredths. What is unknown is "".
export const hundredth = (value: Value) => (isKnown(value) ? toDecimals(Number(value) / 100, 2) : '')
export const percentOf = (value: Value) => (isKnown(value) ? `${hundredth(value)}%` : '')
/** Seconds since 1980 → "25JAN2024". */
export const dateOrNA = (seconds: Value) => (Number(seconds) ? convertToDate(Number(seconds)) : 'NA')
