import { chartSymbols } from '@/core/constants/market/chart-symbols'

/** Writes out the compact text of a day of the historic chart: numbers joined by commas. */
export const decryptChartData = (compact: string) =>
  compact.replace(/[A-Za-z]/g, (symbol) => chartSymbols[symbol] ?? symbol)
